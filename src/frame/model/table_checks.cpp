#include <algorithm>
#include <cmath>
#include <set>

#include "base/refusal.h"
#include "database/searches.h"
#include "frame/model/tables.h"

namespace korvelt {
namespace {

using namespace frame;

// What is wrong with a record, or nothing.
using Fault = std::string_view;

template <class Range>
bool allFinite(const Range& values) {
  return std::ranges::all_of(values, [](float value) { return std::isfinite(value); });
}

bool linked(int record, const Table& table) { return DSRECX(record, table); }
bool linkedOrNone(int record, const Table& table) {
  return record == noRecord || linked(record, table);
}

// The relative places of positions or elements: from 0 to 1, and none before the one in front.
bool inOrder(const std::vector<float>& values) {
  return allFinite(values) && std::ranges::is_sorted(values) &&
         (values.empty() || (values.front() >= 0 && values.back() <= 1));
}

Fault faultOfSuperelement(int record) {
  const int directory = get(record, superelements.directory);
  if (directory < 2 || directory > mostDirectories) return "directory";
  for (const int other : recordsOf(superelements))
    if (other != record && get(other, superelements.directory) == directory) return "directory";
  const float units = get(record, superelements.unitsPerMetre);
  return std::isfinite(units) && units > 0 ? "" : "length unit";
}

Fault faultOfLoadSet(int record) {
  const std::string file = get(record, loadSets.fileName);
  return file.find('/') == std::string::npos && file != ".." ? "" : "results file";
}

Fault faultOfResultCase(int record) {
  const std::size_t count = std::max(0, get(record, resultCases.basicCount));
  const std::vector<int> cases = get(record, resultCases.basicCases);
  const std::vector<float> factors = get(record, resultCases.basicFactors),
                           phases = get(record, resultCases.basicPhases);
  if (cases.size() != count || factors.size() != count || phases.size() != count) return "count";
  const auto isBasic = [](int each) {
    return linked(each, resultCases) && get(each, resultCases.basicCount) == 0;
  };
  if (!std::ranges::all_of(cases, isBasic)) return "basic cases";
  return allFinite(factors) && allFinite(phases) ? "" : "factors";
}

template <typename Role>
bool endsAt(int joint, int member, Role isRole) {
  if (!linked(member, members)) return false;
  const std::vector<int> ends = get(member, members.joints), roles = get(member, members.roles);
  return (ends[0] == joint && isRole(roles[0])) || (ends[1] == joint && isRole(roles[1]));
}

bool isBraceAt(int joint, int member) { return endsAt(joint, member, role::isBrace); }

// A brace sits on a chord that ends at the same joint, or on another brace there.
bool hasChord(int joint, int brace, int chord) {
  const auto isChord = [](int each) { return each == role::chord; };
  return endsAt(joint, chord, isChord) || (chord != brace && isBraceAt(joint, chord));
}

Fault faultOfJoint(int joint) {
  if (!allFinite(get(joint, joints.place))) return "coordinates";
  int chord = noRecord;
  std::set<int> seen;
  for (const int member : get(joint, joints.members)) {
    if (!linked(member, members) || !seen.insert(member).second) return "members";
    const std::vector<int> ends = get(member, members.joints);
    const auto end = std::ranges::find(ends, joint) - ends.begin();
    if (end == 2) return "members";
    if (!role::isBrace(get(member, members.roles)[end])) continue;
    const int own = get(member, members.chords)[end];
    if (isBraceAt(joint, own)) continue;
    if (chord != noRecord && own != chord) return "braces, which sit on several chords";
    chord = own;
  }
  return "";
}

bool isJointDefinition(const std::string& text) {
  return text == "MANUAL" || text == "GEOMETRY" || text == "LOADPATH";
}

// Three unit vectors at right angles to each other.
bool areAxes(const std::vector<float>& rows) {
  constexpr double tolerance = 1e-3;
  if (!allFinite(rows)) return false;
  for (int i = 0; i < 3; ++i) {
    for (int j = i; j < 3; ++j) {
      double product = 0;
      for (int k = 0; k < 3; ++k) product += double(rows[3 * i + k]) * rows[3 * j + k];
      if (std::abs(product - (i == j)) > tolerance) return false;
    }
  }
  return true;
}

Fault faultOfElements(int member) {
  const std::vector<std::string> names = get(member, members.sections),
                                 ends = get(member, members.endSections);
  const std::size_t count = names.size();
  const std::vector<float> places = get(member, members.elementEnds);
  if (count == 0 || (!ends.empty() && ends.size() != count) || places.size() != count ||
      get(member, members.elements).size() != count)
    return "number of elements";
  if (!inOrder(places) || places.back() != 1) return "ends of elements";
  const auto known = [](const std::string& name) {
    return DSKEYC(sections.name, name) != noRecord;
  };
  if (!std::ranges::all_of(names, known)) return "section";
  const auto knownOrBlank = [&](const std::string& name) { return name.empty() || known(name); };
  return std::ranges::all_of(ends, knownOrBlank) ? "" : "section";
}

Fault faultOfMember(int member) {
  const std::vector<int> ends = get(member, members.joints), roles = get(member, members.roles),
                         chords = get(member, members.chords),
                         types = get(member, members.jointTypes);
  if (ends[0] == ends[1]) return "joints";
  for (int end = 0; end < 2; ++end) {
    if (!linked(ends[end], joints)) return "joints";
    if (std::ranges::count(get(ends[end], joints.members), member) != 1) return "joints";
    if (!linkedOrNone(types[end], jointTypes)) return "joint type";
    if (roles[end] < role::leg || roles[end] > role::lastBrace) return "role";
    if (!role::isBrace(roles[end])) continue;
    if (!hasChord(ends[end], member, chords[end])) return "chord";
    if (!isJointDefinition(get(member, members.jointDefinitions)[end])) return "joint definition";
  }
  if (get(ends[0], joints.place) == get(ends[1], joints.place)) return "length";
  if (!areAxes(get(member, members.axes))) return "local axes";
  if (!linkedOrNone(get(member, members.positions), positions)) return "check positions";
  if (!linkedOrNone(get(member, members.material), materials)) return "material";
  for (const auto* values :
       {&members.reals, &members.gaps, &members.eccentricities, &members.chordLengths})
    if (!allFinite(get(member, *values))) return "numbers";
  return faultOfElements(member);
}

Fault faultOfPositions(int record) {
  constexpr std::size_t most = 300;
  const std::vector<float> values = get(record, positions.values);
  const std::vector<int> rules = get(record, positions.scfs);
  const std::size_t count = values.size();
  if (count > most || get(record, positions.texts).size() != count || rules.size() != count ||
      get(record, positions.curves).size() != count)
    return "count";
  if (!inOrder(values)) return "values";
  const auto good = [](int rule) { return linkedOrNone(rule, scfRules); };
  return std::ranges::all_of(rules, good) ? "" : "SCF rules";
}

Fault faultOfSection(int record) {
  const int points = get(record, sections.pointCount);
  if (points < 0 || points > mostHotSpots) return "number of stress points";
  for (const auto* values : {&sections.dimensions, &sections.properties, &sections.points})
    if (!allFinite(get(record, *values))) return "numbers";
  return "";
}

Fault faultOfMaterial(int record) {
  return allFinite(get(record, materials.values)) ? "" : "numbers";
}

Fault faultOfScfRule(int record) {
  const std::vector<float> rings = get(record, scfRules.rings);
  if (!rings.empty() && rings.size() % 4 != 1) return "rings";
  return allFinite(rings) && allFinite(get(record, scfRules.parameters)) ? "" : "numbers";
}

Fault faultOfJointType(int record) {
  const std::vector<float> shares = get(record, jointTypes.shares);
  if (shares.size() != get(record, jointTypes.names).size()) return "count";
  return allFinite(shares) ? "" : "percentages";
}

struct TableCheck {
  const Table& table;
  std::string_view what;
  const Field<std::string>* name;
  Fault (*faultOf)(int record);
};

Status check(std::initializer_list<TableCheck> checks) {
  for (const TableCheck& each : checks) {
    for (const int record : recordsOf(each.table)) {
      const Fault fault = each.faultOf(record);
      if (!fault.empty())
        return refuse("The frame is damaged:", each.what, each.name ? get(record, *each.name) : "",
                      "has wrong", fault);
    }
  }
  return Status::Ok;
}

}  // namespace

Status checkFrameTables() {
  return check({{superelements, "superelement", &superelements.name, faultOfSuperelement},
                {loadSets, "load set", &loadSets.name, faultOfLoadSet},
                {resultCases, "result case", &resultCases.name, faultOfResultCase}});
}

Status checkSuperelementTables() {
  // Members before joints, and what members name before them.
  return check({{sections, "section", &sections.name, faultOfSection},
                {materials, "material", &materials.name, faultOfMaterial},
                {scfRules, "an SCF rule", nullptr, faultOfScfRule},
                {jointTypes, "a joint type", nullptr, faultOfJointType},
                {positions, "a list of check positions", nullptr, faultOfPositions},
                {members, "member", &members.name, faultOfMember},
                {joints, "joint", &joints.name, faultOfJoint}});
}

}  // namespace korvelt
