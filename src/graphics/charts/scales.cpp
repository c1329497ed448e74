#include "graphics/charts/scales.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <initializer_list>

namespace korvelt {
namespace {

constexpr double mostIntervals = 10, mostTicks = 100;
constexpr double slack = 1E-6;  // of a step: a limit that close to a tick lies at it

// The smallest of these factors times a power of ten that is not below the step.
double roundStep(double step, std::initializer_list<double> factors) {
  const double power = std::pow(10, std::floor(std::log10(step)));
  for (const double factor : factors)
    if (factor * power >= step * (1 - slack)) return factor * power;
  return 10 * power;
}

double below(double value, double step) { return std::floor(value / step + slack); }
double above(double value, double step) { return std::ceil(value / step - slack); }

// A range that can be divided.
Range spread(Range values) {
  if (!std::isfinite(values.low) || !std::isfinite(values.high)) return {0, 1};
  if (values.low > values.high) std::swap(values.low, values.high);
  const double smallest = 1E-9 * std::max(std::abs(values.low), std::abs(values.high));
  if (values.width() > smallest) return values;
  const double half = values.low == 0 ? 1 : std::abs(values.low) / 2;
  return {values.low - half, values.high + half};
}

// Logarithms of numbers that exist.
Range soundLogarithms(const Range& range) {
  constexpr double most = 300;
  const auto [low, high] = spread(range);
  return {std::clamp(low, -most, most - 1), std::clamp(high, 1 - most, most)};
}

std::vector<double> decadeParts(const Range& limits, std::initializer_list<double> factors) {
  std::vector<double> parts;
  for (double decade = std::floor(limits.low); decade <= limits.high; ++decade)
    for (const double factor : factors) {
      const double value = decade + std::log10(factor);
      if (value >= limits.low - slack && value <= limits.high + slack) parts.push_back(value);
    }
  return parts;
}

std::string written(double value, std::chars_format format, int digits) {
  char text[400];
  const auto end = std::to_chars(text, std::end(text), value, format, digits).ptr;
  return {text, end};
}

// 1.50E5 instead of 1.50e+05.
std::string exponentForm(double value, int digits) {
  if (value == 0) return "0";
  std::string text = written(value, std::chars_format::scientific, digits);
  const std::size_t e = text.find('e');
  if (e == text.npos) return text;  // no number
  const int exponent = std::atoi(text.c_str() + e + 1);
  return text.substr(0, e) + 'E' + std::to_string(exponent);
}

std::string fixedForm(double value, int digits) {
  return written(value == 0 ? 0.0 : value, std::chars_format::fixed, digits);
}

// 0.10 becomes 0.1, and 10.00 becomes 10.
void dropZeros(std::string& label) {
  if (label.find('.') == label.npos || label.find('E') != label.npos) return;
  label.erase(label.find_last_not_of('0') + 1);
  if (label.back() == '.') label.pop_back();
}

double valueOf(const std::string& label) {
  double value = 0;
  std::from_chars(label.data(), label.data() + label.size(), value);
  return value;
}

}  // namespace

AxisScale linearScale(Range values) {
  values = spread(values);
  double step = roundStep(values.width() / mostIntervals, {1, 2, 5});
  while (above(values.high, step) - below(values.low, step) > mostIntervals)
    step = roundStep(step * 1.5, {1, 2, 5});
  return {{below(values.low, step) * step, above(values.high, step) * step}, step, false};
}

AxisScale logScale(Range logarithms) {
  logarithms = soundLogarithms(logarithms);
  Range limits{below(logarithms.low, 1), above(logarithms.high, 1)};
  if (limits.width() < 1) ++limits.high;
  return {limits, 1, true};
}

AxisScale fixedScale(Range limits, double step, bool logarithmic) {
  if (logarithmic) return {soundLogarithms(limits), 1, true};
  limits = spread(limits);
  if (!(step > 0) || !std::isfinite(step)) step = limits.width() / mostIntervals;
  const auto isTick = [step](double value) { return below(value, step) == above(value, step); };
  const bool isChosen = isTick(limits.low) && isTick(limits.high) &&
                        above(limits.high, step) - below(limits.low, step) < mostIntervals;
  if (isChosen) return {limits, step, false};
  return {limits, roundStep(step, {1, 2, 2.5, 5}), false};
}

std::vector<double> ticks(const AxisScale& scale) {
  const Range& limits = scale.limits;
  if (scale.logarithmic && below(limits.high, 1) - above(limits.low, 1) < 1)
    return decadeParts(limits, {1, 2, 5});
  double step = scale.step;
  while (limits.width() / step >= mostTicks) step = roundStep(step * 1.5, {1, 2, 5});
  std::vector<double> values;
  for (double i = above(limits.low, step); i <= below(limits.high, step); ++i)
    values.push_back(i * step);
  return values;
}

std::vector<double> minorTicks(const AxisScale& scale) {
  constexpr double mostDecades = 8;  // beyond them the lines would only be grey
  if (!scale.logarithmic || scale.limits.width() > mostDecades) return {};
  return decadeParts(scale.limits, {2, 3, 4, 5, 6, 7, 8, 9});
}

std::vector<double> everyTick(const AxisScale& scale, const std::vector<double>& ticks, int every) {
  const double step = ticks.size() < 2 || scale.logarithmic ? scale.step : ticks[1] - ticks[0];
  std::vector<double> some;
  std::ranges::copy_if(ticks, std::back_inserter(some), [&](double value) {
    return every == 1 || std::llround(value / step) % every == 0;
  });
  return some;
}

std::vector<double> labelledTicks(const AxisScale& scale, LabelForm form) {
  const std::vector<double> all = ticks(scale);
  if (form != LabelForm::Integer) return all;
  std::vector<double> whole;
  std::ranges::copy_if(all, std::back_inserter(whole), [&](double value) {
    return std::abs(value - std::round(value)) < slack * scale.step;
  });
  return whole.size() > 1 ? whole : all;
}

std::vector<std::string> tickLabels(const AxisScale& scale, std::vector<double> values,
                                    LabelForm form) {
  for (double& value : values)
    if (scale.logarithmic)
      value = std::pow(10, value);
    else if (std::abs(value) < slack * scale.step)
      value = 0;  // not -0.00

  double largest = 0, smallest = HUGE_VAL;
  for (const double value : values) {
    largest = std::max(largest, std::abs(value));
    if (value != 0) smallest = std::min(smallest, std::abs(value));
  }
  const bool isSmall = scale.logarithmic ? smallest < 1E-3 * (1 - slack) : largest < 1E-3;
  const bool isExtreme = largest >= 1E5 * (1 - slack) || isSmall;
  const bool isAutomatic = form == LabelForm::Automatic;
  const auto in =
      form == LabelForm::Exponent || (isAutomatic && isExtreme) ? exponentForm : fixedForm;
  const auto isExact = [&](double value, const std::string& label) {
    const double unit = scale.logarithmic ? value : scale.step;
    return std::abs(valueOf(label) - value) < 0.01 * unit;
  };
  constexpr int mostDigits = 15;
  std::vector<std::string> labels(values.size());
  const int fewest = form == LabelForm::Fixed ? 3 : form == LabelForm::Exponent ? 1 : 0;
  int digits = fewest;
  for (; digits <= mostDigits; ++digits) {
    std::ranges::transform(values, labels.begin(), [&](double v) { return in(v, digits); });
    if (std::ranges::equal(values, labels, isExact)) break;
  }
  if (scale.logarithmic && digits > fewest) std::ranges::for_each(labels, dropZeros);
  return labels;
}

}  // namespace korvelt
