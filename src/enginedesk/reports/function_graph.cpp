// Values of functions as curves, surfaces and contours.
#include <cmath>

#include "base/messages.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/finding.h"
#include "engine/functions/definition.h"
#include "engine/functions/function_queries.h"
#include "enginedesk/reports/graph_texts.h"
#include "enginedesk/reports/result_displays.h"

namespace korvelt {
namespace {

// A function that is evaluated at many points; what fails is missing in the picture.
class EvaluatedFunction {
 public:
  explicit EvaluatedFunction(const ShownFunction& shown) : shown_(shown), x_(shown.from) {}

  bool prepare() {
    const int arguments = static_cast<int>(x_.size());
    if (PIGEFN(shown_.name, facts_) != Status::Ok) return false;
    const int coordinates = facts_.coordinates;
    if ((facts_.arguments != 0 && facts_.arguments != arguments) || shown_.coordinate < 1 ||
        shown_.coordinate > coordinates) {
      say(Level::WarningInBox, shown_.name, "takes", facts_.arguments, "arguments, not", arguments);
      return false;
    }
    if (readFunction(facts_.record, arguments, functions_, index_) != Status::Ok) return false;
    function_ = bindFunction(functions_, index_);
    values_.resize(static_cast<std::size_t>(coordinates));
    return PIFLAR(shown_.name, arguments, arguments_) == Status::Ok &&
           PIFLCN(shown_.name, coordinates, coordinates_) == Status::Ok;
  }

  void set(int argument, double value) { x_[static_cast<std::size_t>(argument) - 1] = value; }

  // GCQUND() where there is none.
  double value() {
    const CallReason reason = calls_++ == 0 ? CallReason::FirstCall : CallReason::Usual;
    if (function_->value(x_, reason, values_) == Status::Ok) {
      const double value = values_[static_cast<std::size_t>(shown_.coordinate) - 1];
      if (std::abs(value) < GCQUND()) {
        ++successes_;
        return value;
      }
    } else {
      tellOfFailure();
    }
    return GCQUND();
  }

  bool hasValues() const {
    if (successes_ > 0) return true;
    say(Level::WarningInBox, "No function values calculated");
    return false;
  }

  const std::string& argument(int number) const {
    return arguments_[static_cast<std::size_t>(number) - 1];
  }

  // "RESERVE-Second as function of: A and B"
  std::vector<std::string> titles() const {
    std::string title = shown_.name;
    if (values_.size() > 1)
      title += "-" + coordinates_[static_cast<std::size_t>(shown_.coordinate) - 1];
    if (shown_.from.size() > shown_.sides.size()) {
      title += " as function of: " + argument(shown_.sides.front().argument);
      if (shown_.sides.size() > 1) title += " and " + argument(shown_.sides.back().argument);
    }
    return {title, PIGEDE(ModelObject::Function, shown_.name)};
  }

  // The arguments that stay as they are.
  std::vector<std::string> fixedArguments() const {
    constexpr std::size_t mostLines = 12;
    std::vector<std::string> texts;
    for (std::size_t i = 0; i < shown_.from.size(); ++i) {
      bool isShown = false;
      for (const ShownFunction::Side& side : shown_.sides)
        isShown = isShown || side.argument == static_cast<int>(i) + 1;
      if (!isShown) texts.push_back(labelledText(arguments_[i], shown_.from[i]));
    }
    if (texts.empty()) return {};
    texts.insert(texts.begin(), "Argument values");
    if (texts.size() > mostLines) {
      const std::size_t left = texts.size() - (mostLines - 1);
      texts.resize(mostLines - 1);
      texts.push_back("... (" + std::to_string(left) + " arguments)");
    }
    return texts;
  }

 private:
  void tellOfFailure() {
    constexpr int mostTold = 2;
    if (++failures_ <= mostTold)
      FUERRM(functions_, index_, function_->failure());
    else if (failures_ == mostTold + 1)
      say(Level::Note, {"", "Error messages from function evaluation temporarily disabled"});
  }

  const ShownFunction& shown_;
  FunctionFacts facts_;
  FunctionDefinitions functions_;
  int index_ = 0;
  std::unique_ptr<Function> function_;
  std::vector<std::string> arguments_, coordinates_;
  std::vector<double> x_, values_;
  int calls_ = 0, failures_ = 0, successes_ = 0;
};

// From the value that the argument has to that at the other side of the picture.
std::vector<double> steps(const ShownFunction& function, const ShownFunction::Side& side,
                          const Setting<int>& countSetting) {
  const int count = std::max(get(countSetting), 2);
  const double from = function.from[static_cast<std::size_t>(side.argument) - 1];
  std::vector<double> values;
  for (int i = 0; i < count; ++i) values.push_back(from + (side.to - from) * i / (count - 1));
  return values;
}

}  // namespace

Status RPPLFC(const ShownFunction& function) {
  EvaluatedFunction evaluated(function);
  if (!evaluated.prepare()) return Status::Failed;
  const ShownFunction::Side& side = function.sides.front();
  ShownCurve curve{.x = steps(function, side, presentationSettings.curvePoints),
                   .y = {},
                   .marker = CurveMarker::None};
  for (const double x : curve.x) {
    evaluated.set(side.argument, x);
    curve.y.push_back(evaluated.value());
  }
  if (!evaluated.hasValues()) return Status::Failed;
  return showGraph({.titles = evaluated.titles(),
                    .xTitle = evaluated.argument(side.argument),
                    .yTitle = function.name,
                    .texts = evaluated.fixedArguments(),
                    .curves = {std::move(curve)}});
}

Status RPPLFS(const ShownFunction& function) {
  EvaluatedFunction evaluated(function);
  if (!evaluated.prepare()) return Status::Failed;
  const ShownFunction::Side &abscissa = function.sides[0], &ordinate = function.sides[1];
  ShownCurve field{.type = function.levels ? CurveType::Contour : CurveType::Surface,
                   .x = steps(function, abscissa, presentationSettings.surfaceColumns),
                   .y = steps(function, ordinate, presentationSettings.surfaceRows)};
  for (const double y : field.y) {
    evaluated.set(ordinate.argument, y);
    for (const double x : field.x) {
      evaluated.set(abscissa.argument, x);
      field.z.push_back(evaluated.value());
    }
  }
  if (!evaluated.hasValues()) return Status::Failed;
  return showGraph({.titles = evaluated.titles(),
                    .xTitle = evaluated.argument(abscissa.argument),
                    .yTitle = evaluated.argument(ordinate.argument),
                    .zTitle = function.name,
                    .curves = {std::move(field)},
                    .levels = function.levels});
}

}  // namespace korvelt
