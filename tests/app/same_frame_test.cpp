// One frame can be described in many ways: its members begin at either end and stand in any order,
// are cut into elements, stand beside their joints, the whole is turned, mirrored, in another unit,
// and the waves count from another moment and another north. Each way must give the same SCFs and
// lives.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <complex>
#include <cstring>
#include <map>
#include <numbers>
#include <random>

#include "makeframe/make_frame.h"
#include "support/random_trials.h"
#include "support/shell.h"
#include "support/temporary_folder.h"

namespace korvelt {
namespace {

using Vector = std::array<double, 3>;
using std::numbers::pi;

Vector operator*(double factor, const Vector& a) {
  return {factor * a[0], factor * a[1], factor * a[2]};
}
Vector operator+(const Vector& a, const Vector& b) {
  return {a[0] + b[0], a[1] + b[1], a[2] + b[2]};
}
double dot(const Vector& a, const Vector& b) { return a[0] * b[0] + a[1] * b[1] + a[2] * b[2]; }
Vector cross(const Vector& a, const Vector& b) {
  return {a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
}
Vector unit(const Vector& a) { return 1 / std::sqrt(dot(a, a)) * a; }

class Dice {
 public:
  explicit Dice(unsigned seed) : generator_(seed) {}
  double between(double low, double high) {
    return std::uniform_real_distribution(low, high)(generator_);
  }
  bool chance(double probability) { return between(0, 1) < probability; }
  template <class Value>
  Value oneOf(std::initializer_list<Value> values) {
    return values.begin()[static_cast<std::size_t>(between(0, double(values.size())))];
  }
  Vector direction() { return unit({between(-1, 1), between(-1, 1), between(0.1, 1)}); }
  template <class Items>
  void shuffle(Items& items) {
    std::ranges::shuffle(items, generator_);
  }

 private:
  std::mt19937 generator_;
};

// ---- The structure, in metres

struct Section {
  std::string type;
  std::vector<double> dimensions;
};

struct Part {
  double end;
  int section;
  int endSection = -1;
  std::string rule{};
};

// Bending is told by the direction in which the stress falls, whatever the local axes are.
struct Load {
  int direction;  // degrees, of the waves
  double phase, axial;
  std::array<Vector, 2> bending;
};

struct Member {
  std::string name;
  std::array<int, 2> joints;
  std::array<std::string, 2> roles;
  std::vector<Part> parts;
  std::string options;
  Vector z{};       // across it
  Vector offset{};  // of a brace, from the first joint to its end there
  std::vector<Load> loads{};
};

struct Frame {
  std::vector<Section> sections;
  std::vector<Vector> joints;  // the first one is looked at
  std::vector<Member> members;
  std::vector<std::pair<double, double>> responses;  // to waves of a frequency
  std::string settings;

  Vector axis(const Member& member) const {
    return unit(joints[member.joints[1]] + -1.0 * (joints[member.joints[0]] + member.offset));
  }
  bool isTube(const Member& member, int end) const {
    const Part& part = end == 0 ? member.parts.front() : member.parts.back();
    return sections[part.section].type == "GPIPE";
  }
};

int addTube(Frame& frame, double diameter, double thickness) {
  frame.sections.push_back({"GPIPE", {0, diameter, thickness}});
  return static_cast<int>(frame.sections.size()) - 1;
}

int addBeam(Frame& frame, double height) {
  frame.sections.push_back(
      {"GIORHR",
       {height, 0.03 * height, 0.5 * height, 0.05 * height, 0.5 * height, 0.05 * height}});
  return static_cast<int>(frame.sections.size()) - 1;
}

// A leg of two members with cans or cones, and up to five braces at the joint between.
Frame drawFrame(Dice& dice) {
  Frame frame;
  const double diameter = dice.between(0.8, 2), thickness = diameter / dice.between(20, 60);
  const int leg = dice.chance(0.1) ? addBeam(frame, diameter) : addTube(frame, diameter, thickness);
  const int can = addTube(frame, diameter, thickness * dice.between(1.1, 2));
  const int wide = addTube(frame, diameter * 1.3, thickness * dice.between(0.8, 1.2));
  const double kink = dice.chance(0.3) ? dice.between(0, 2) : 0;
  frame.joints = {{0, 0, 0}, {0, 0, -dice.between(6, 15)}, {kink, 0, dice.between(6, 15)}};

  const auto curve = std::string(" curve=NO-T-S");
  std::vector<Part> lower = {{1, leg}}, upper = {{1, leg}};
  if (frame.sections[leg].type == "GPIPE") {
    if (dice.chance(0.6)) lower = {{0.75, leg, -1, "BUTT-WELD"}, {1, can}};
    if (dice.chance(0.6))
      upper = {{0.25, can, -1, "BUTT-WELD"},
               {0.55, leg, -1, "CONE-TRANSITION"},
               {0.7, leg, wide},
               {1, wide}};
  }
  frame.members = {{"L1", {1, 0}, {"NONE", "CHORD"}, lower, curve},
                   {"L2", {0, 2}, {"CHORD", "NONE"}, upper, curve}};

  if (dice.chance(0.2)) {  // a third chord, which crosses the leg
    frame.joints.push_back({0, dice.between(3, 9), dice.between(-2, 2)});
    frame.members.push_back({"H", {0, 3}, {"CHORD", "NONE"}, {{1, can}}, curve});
  }

  const std::string rule = " rule=" + dice.oneOf<std::string>({"EFTHYMIOU", "LLOYDS", "KUANG"});
  const int count = dice.oneOf({1, 2, 2, 3, 3, 4, 5});
  const double firstWidth = diameter * dice.between(0.25, 0.95),
               firstThickness = thickness * dice.between(0.3, 0.95);
  for (int k = 0; k < count; ++k) {
    const double around = dice.oneOf({0.0, 0.0, 0.0, pi, dice.between(0, 2 * pi)});
    const double slope =
        dice.chance(0.4) ? dice.oneOf({45, 60, 90, 120, 135}) * pi / 180 : dice.between(0.4, 2.7);
    const double length = dice.between(5, 12);
    const bool isLikeFirst = dice.chance(0.4);
    const double width = isLikeFirst ? firstWidth : diameter * dice.between(0.25, 0.95);
    frame.joints.push_back({length * std::sin(slope) * std::cos(around),
                            length * std::sin(slope) * std::sin(around), length * std::cos(slope)});
    const int section =
        dice.chance(0.15)
            ? addBeam(frame, width)
            : addTube(frame, width,
                      isLikeFirst ? firstThickness : thickness * dice.between(0.3, 0.95));
    const std::string joint = dice.oneOf<std::string>({"GEOMETRY", "GEOMETRY", "LOADPATH", "K"});
    frame.members.push_back({"B" + std::to_string(k + 1),
                             {0, static_cast<int>(frame.joints.size()) - 1},
                             {"BRACE", "NONE"},
                             {{1, section}},
                             rule + curve + " joint=" + joint});
    if (dice.chance(0.3)) frame.members.back().offset = {0, 0, diameter * dice.between(-0.7, 0.7)};
  }

  for (Member& member : frame.members) {
    const Vector x = frame.axis(member);
    member.z = unit(cross(x, dice.direction()));
    const Vector y = cross(member.z, x);
    for (const int direction : {0, 90}) {
      for (const double phase : {0.0, 70.0}) {
        const double size = dice.between(1e5, 1e6);
        Load load{direction, phase, dice.between(-1, 1) * size, {}};
        for (Vector& each : load.bending)
          each = dice.between(-0.2, 0.2) * size * y + dice.between(-0.2, 0.2) * size * member.z;
        member.loads.push_back(load);
      }
    }
  }
  for (const double frequency : {0.4, 0.7, 1.1, 1.9})
    frame.responses.emplace_back(frequency, dice.between(0.2, 1));
  const auto setting = [&](const char* key, int value) {
    frame.settings += "setting \"" + std::string(key) + "\" " + std::to_string(value) + '\n';
  };
  setting("SCF INFLUENCE METHOD", dice.oneOf({0, 0, 1, 2}));
  setting("PARAM SCF LIMITS", dice.oneOf({0, 1, 2}));
  return frame;
}

// ---- The ways of describing it

struct Way {
  double unitsPerMetre = 1;
  std::array<Vector, 3> axes = {Vector{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};  // where these point to
  std::map<std::string, bool> startsAtEnd2{}, isCut{};
  std::map<std::string, double> roll{};  // of a brace's local axes about itself
  std::vector<int> order{};              // of the members; braces sit on the first one
  std::vector<double> phases{};          // of the waves when time is 0, for each frequency
  bool fromHighFrequencies = false;
  int north = 0;                // from which wave directions count, in degrees
  std::vector<Vector> moves{};  // of the joints; the members stay where they are

  int directionOf(int direction) const { return (direction - north + 360) % 360; }
  Vector moveOf(int joint) const { return moves.empty() ? Vector{} : moves[joint]; }
  Vector turned(const Vector& a) const { return a[0] * axes[0] + a[1] * axes[1] + a[2] * axes[2]; }
};

Way drawWay(const Frame& frame, Dice& dice) {
  Way way;
  way.unitsPerMetre = dice.oneOf({1, 1000});
  way.axes[0] = dice.direction();
  way.axes[1] = unit(cross(way.axes[0], dice.direction()));
  way.axes[2] = dice.oneOf({1.0, -1.0}) * cross(way.axes[0], way.axes[1]);  // mirrored
  for (std::size_t k = 0; k < frame.members.size(); ++k) {
    const std::string& name = frame.members[k].name;
    way.startsAtEnd2[name] = dice.chance(0.5);
    way.isCut[name] = dice.chance(0.5);
    const bool isBrace = name[0] == 'B';
    way.order.push_back(static_cast<int>(k));
    if (isBrace && frame.isTube(frame.members[k], 0)) way.roll[name] = dice.between(0, 2 * pi);
  }
  dice.shuffle(way.order);
  // Either half of a straight leg may be the chord, when both have the same tube at the joint.
  const Member &lower = frame.members[0], &upper = frame.members[1];
  const bool areAlike =
      frame.joints[2][0] == 0 && lower.parts.back().section == upper.parts.front().section;
  const int chord = areAlike && dice.chance(0.5) ? 1 : 0;
  std::erase(way.order, chord);
  way.order.insert(way.order.begin(), chord);
  for (std::size_t k = 0; k < frame.responses.size(); ++k)
    way.phases.push_back(dice.between(0, 2 * pi));
  way.fromHighFrequencies = dice.chance(0.5);
  way.north = dice.oneOf({0, 90, 200});
  for (std::size_t k = 0; k < frame.joints.size(); ++k)
    way.moves.push_back(dice.chance(0.5) ? dice.between(0, 0.6) * dice.direction() : Vector{});
  return way;
}

std::string words(std::initializer_list<double> numbers) {
  std::string text;
  for (const double each : numbers) {
    std::array<char, 32> word;
    std::snprintf(word.data(), word.size(), " %.9g", each);
    text += word.data();
  }
  return text;
}

std::string list(const Vector& a) {
  return std::to_string(a[0]) + ',' + std::to_string(a[1]) + ',' + std::to_string(a[2]);
}

void writeMember(const Frame& frame, const Member& member, const Way& way, std::string& text) {
  const auto setFor = [&](const auto& map) {
    const auto found = map.find(member.name);
    return found == map.end() ? 0 : found->second;
  };
  const bool isReversed = setFor(way.startsAtEnd2);
  const int first = isReversed, last = 1 - first;
  const double angle = setFor(way.roll);
  Vector x = frame.axis(member);
  const Vector z = way.turned(std::cos(angle) * member.z + std::sin(angle) * cross(x, member.z));
  x = (isReversed ? -1.0 : 1.0) * way.turned(x);
  const Vector y = cross(z, x);

  std::vector<Part> parts = member.parts;
  if (isReversed) {
    parts.clear();
    for (std::size_t k = member.parts.size(); k-- > 0;) {
      const Part& part = member.parts[k];
      // The rule stands where two parts meet.
      Part same{k == 0 ? 1 : 1 - member.parts[k - 1].end, part.section, -1,
                k == 0 ? "" : member.parts[k - 1].rule};
      if (part.endSection >= 0) {
        same.section = part.endSection;
        same.endSection = part.section;
      }
      parts.push_back(same);
    }
  }
  const auto sectionName = [](int section) { return "S" + std::to_string(section); };
  text += "member " + member.name + " J" + std::to_string(member.joints[first]) + " J" +
          std::to_string(member.joints[last]) + ' ' + sectionName(parts.back().section) + ' ' +
          member.roles[first] + ' ' + member.roles[last] + member.options + " up=" + list(z);
  for (const int end : {first, last}) {
    const Vector offset =
        (end == 0 ? member.offset : Vector{}) + -1.0 * way.moveOf(member.joints[end]);
    if (offset != Vector{})
      text +=
          (end == first ? " offset1=" : " offset2=") + list(way.unitsPerMetre * way.turned(offset));
  }
  text += '\n';
  double start = 0;
  for (const Part& part : parts) {
    const auto write = [&](double end, const std::string& options) {
      text +=
          "part " + member.name + words({end}) + ' ' + sectionName(part.section) + options + '\n';
    };
    if (setFor(way.isCut) && part.endSection < 0)
      write(start + 0.4 * (part.end - start), isReversed ? " element=goes-on" : "");
    const std::string rule = part.rule.empty() ? "" : " rule=" + part.rule;
    const std::string cone = part.endSection < 0 ? "" : " to=" + sectionName(part.endSection);
    if (part.end < 1) write(part.end, rule + cone);
    start = part.end;
  }
  for (const Load& load : member.loads) {
    const Vector a = way.turned(load.bending[first]), b = way.turned(load.bending[last]);
    const double units = way.unitsPerMetre;
    text += "forces " + member.name +
            words({double(way.directionOf(load.direction)), load.axial, units * dot(a, z),
                   units * dot(a, y), units * dot(b, z), units * dot(b, y), load.phase}) +
            '\n';
  }
}

std::string describe(const Frame& frame, const Way& way) {
  const double units = way.unitsPerMetre;
  std::string text = "unit" + words({units, 2.1e11 / units / units}) + '\n' + frame.settings;
  for (std::size_t k = 0; k < frame.sections.size(); ++k) {
    text += "section S" + std::to_string(k) + ' ' + frame.sections[k].type;
    for (const double each : frame.sections[k].dimensions) text += words({units * each});
    text += '\n';
  }
  for (std::size_t k = 0; k < frame.joints.size(); ++k) {
    const Vector place = units * way.turned(frame.joints[k] + way.moveOf(static_cast<int>(k)));
    text += "joint J" + std::to_string(k) + words({place[0], place[1], place[2]}) + '\n';
  }
  for (std::size_t k = 0; k < frame.members.size(); ++k)
    writeMember(frame, frame.members[way.order.empty() ? k : way.order[k]], way, text);
  std::vector<std::string> responses;
  for (std::size_t k = 0; k < frame.responses.size(); ++k) {
    const auto [frequency, size] = frame.responses[k];
    const std::complex<double> factor = std::polar(size, way.phases.empty() ? 0 : way.phases[k]);
    responses.push_back("response" + words({frequency, factor.real(), factor.imag()}) + '\n');
  }
  if (way.fromHighFrequencies) std::ranges::reverse(responses);
  for (const std::string& each : responses) text += each;
  return text;
}

// ---- Fatigue points. Two that the local axes or a mirror may exchange stand side by side.

struct Place {
  std::string description;
  std::array<int, 2> hotspots;
};

std::vector<Place> placesIn(const Frame& frame, const Way& way) {
  std::vector<Place> places;
  for (const Member& member : frame.members) {
    const bool isBrace = member.name[0] == 'B', isTube = frame.isTube(member, isBrace ? 0 : 1);
    const std::array<int, 2> crowns = {7, 19},
                             saddles = isTube ? std::array{1, 13} : std::array{1, 3};
    if (isBrace) {
      for (const char* side : {"CHORD", "BRACE"}) {
        const std::string place = "JOINT J0 " + member.name + ' ' + side;
        places.push_back({place, saddles});
        // On a beam the number of the hot spot also tells the plate, and here that is another one.
        const bool isOnBeam = side[0] == 'C' && !frame.isTube(frame.members[0], 1);
        if (isTube && !isOnBeam) places.push_back({place, crowns});
      }
      continue;
    }
    places.push_back({"MEMBER " + member.name + " J0-BRACE", saddles});
    const auto reversed = way.startsAtEnd2.find(member.name);
    for (const Part& part : member.parts) {
      if (part.rule.empty()) continue;
      const bool isReversed = reversed != way.startsAtEnd2.end() && reversed->second;
      const int place = static_cast<int>(std::lround(1e4 * (isReversed ? 1 - part.end : part.end)));
      places.push_back({"MEMBER " + member.name + " Pos" + std::to_string(place), saddles});
    }
  }
  return places;
}

std::string seaFor(const Way& way) {
  std::string text =
      "DEFINE SERVICE-LIFE 2020 2045\n"
      "CREATE WAVE-STATISTICS SITE '' SCATTER-DIAGRAM PROBABILITY ( ONLY 2 6 0.8 5 9 0.2 )\n";
  for (const auto& [direction, probability] : {std::pair{0, " 0.6\n"}, {90, " 0.4\n"}}) {
    const std::string name = std::to_string(way.directionOf(direction));
    text += "ASSIGN WAVE-DIRECTION-PROBABILITY " + name + probability;
    text += "ASSIGN WAVE-STATISTICS " + name + " SITE\n";
  }
  return text;
}

// What a point is made with and comes to: three SCFs and the life.
using PointResults = std::array<double, 4>;

// Those of every point. Of each pair the smaller numbers stand first.
std::vector<PointResults> resultsFor(const Frame& frame, const Way& way) {
  const TemporaryFolder folder;
  EXPECT_EQ(makeframe::makeFrame(describe(frame, way), "frame"), "");
  std::string commands = seaFor(way);
  int count = 0;
  for (const Place& place : placesIn(frame, way)) {
    for (const int hotspot : place.hotspots) {
      const std::string name = "W" + std::to_string(++count);
      commands += "CREATE FATIGUE-POINT " + name + " '' " + place.description + ' ' +
                  std::to_string(hotspot) + "\nRUN SN-ANALYSIS LIFE-TIME " + name +
                  " DETERMINISTIC\n";
    }
  }
  writeFile("typed.cmd", commands);
  const std::string output = runInShell("korvelt /NAME=frame /STATUS=OLD <typed.cmd 2>&1").output;

  std::vector<PointResults> results(count);
  constexpr const char* texts[] = {"SCFax :", "SCFipb:", "SCFopb:", "-SNLife:"};
  for (std::size_t k = 0; k < std::size(texts); ++k) {
    std::size_t from = 0;
    for (PointResults& each : results) {
      from = output.find(texts[k], from);
      if (from == output.npos) return ADD_FAILURE() << output, std::vector<PointResults>{};
      from += std::strlen(texts[k]);
      each[k] = std::strtod(output.c_str() + from, nullptr);
    }
    for (std::size_t i = 0; i < results.size(); i += 2)
      if (results[i][k] > results[i + 1][k]) std::swap(results[i][k], results[i + 1][k]);
  }
  return results;
}

TEST(SameFrame, HasTheSameScfsAndLivesHoweverItIsDescribed) {
  const int trials = randomTrials(4, 1000);
  for (unsigned seed = randomSeed(1); seed < randomSeed(1) + trials; ++seed) {
    Dice dice(seed);
    const Frame frame = drawFrame(dice);
    const Way way = drawWay(frame, dice);
    const std::vector<PointResults> expected = resultsFor(frame, {}),
                                    found = resultsFor(frame, way);
    const std::vector<Place> places = placesIn(frame, {});
    ASSERT_EQ(found.size(), expected.size()) << seed;
    for (std::size_t i = 0; i < found.size(); ++i)
      for (std::size_t k = 0; k < 4; ++k)
        EXPECT_NEAR(found[i][k] / expected[i][k], 1, k == 3 ? 2e-3 : 1e-4)
            << "frame " << seed << ", " << places[i / 2].description << ", number " << k << ": "
            << found[i][k] << " for " << expected[i][k];
    if (testing::Test::HasFailure() && trials < 10) break;
  }
}

}  // namespace
}  // namespace korvelt
