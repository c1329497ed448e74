#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "database/directories.h"
#include "database/id_dictionary.h"
#include "database/searches.h"
#include "database/session_record.h"
#include "database/sets.h"
#include "database/settings.h"
#include "envfatigue/data/wave_directions.h"
#include "frame/model/joints.h"
#include "frame/model/settings.h"
#include "frame/model/superelements.h"
#include "frame/model/tables.h"
#include "makeframe/make_frame.h"
#include "physics/sections/section.h"

namespace makeframe {
namespace {

using namespace korvelt;
using namespace korvelt::frame;

constexpr int superelementTables = 2;  // their directory

// A failure ends the work.
void must(Status status) {
  if (status != Status::Ok) throw std::string("The model has no room");
}

int create(const Table& table) {
  int record = noRecord;
  must(DERECN(table, record));
  return record;
}

void storeSetting(const SettingText& setting) {
  const std::string& first = setting.values.front();
  if (setting.isText) return must(DAINTC(setting.key, first));
  std::vector<double> numbers;
  for (const std::string& each : setting.values) numbers.push_back(std::stod(each));
  if (numbers.size() > 1) return must(DAPURA(setting.key, numbers));
  const bool isInteger = first.find_first_of(".eE") == std::string::npos;
  must(isInteger ? DAINIC(setting.key, std::stoi(first)) : DAINRC(setting.key, numbers.front()));
}

void storeSettings(const FrameText& frame) {
  const auto hasOffsets = [](const MemberText& member) {
    return member.offsets != decltype(member.offsets){};
  };
  if (std::ranges::any_of(frame.members, hasOffsets)) must(DAINIC(usesEccentricities.key, 1));
  for (const SettingText& setting : frame.settings) storeSetting(setting);
  must(DAINTC(fatigueCheck.key(), "STOCHASTIC"));
  must(DAINTC(currentSuperelement.key(), "FRAME"));
  must(DAINTC(currentLoadSet.key(), "WAVES"));
}

void storeCases(const FrameText& frame) {
  int number = 0;
  for (const double direction : directionsOf(frame)) {
    std::vector<float> frequencies;
    std::vector<int> cases;
    for (const ResponseText& response : frame.responses) {
      cases.push_back(create(resultCases));
      frequencies.push_back(static_cast<float>(response.frequency));
      ++number;
      put(cases.back(), resultCases.name, std::to_string(number), resultCases.file, 1,
          resultCases.number, number, resultCases.complex, 1);
    }
    must(createWaveDirection(direction, frequencies, cases));
  }
}

void storeSections(const FrameText& frame) {
  for (const SectionText& each : frame.sections) {
    // Without an area: a type that has no dimensions. The text can't give its properties.
    SectionProperties properties;
    if (SCTPRO(each.type, each.dimensions, properties) != Status::Ok || properties.area == 0)
      throw "Section " + each.name + " has a wrong type or dimensions";
    const std::vector<SectionPoint> points = stressPoints(each.type, each.dimensions);
    std::vector<float> places;
    for (const SectionPoint& point : points) {
      places.push_back(static_cast<float>(point.y));
      places.push_back(static_cast<float>(point.z));
    }
    const auto words = properties.record();
    const int section = create(sections);
    put(section, sections.name, each.name, sections.type, each.type, sections.dimensions,
        std::vector<float>(each.dimensions.begin(), each.dimensions.end()), sections.properties,
        std::vector<float>(words.begin(), words.end()), sections.pointCount,
        static_cast<int>(points.size()), sections.points, places, sections.flags,
        std::vector<int>(points.size(), 1));
  }
}

int storeRule(const std::string& name, std::string_view symmetry) {
  if (name.empty()) return noRecord;
  const int rule = create(scfRules);
  put(rule, scfRules.rule, name, scfRules.symmetry, symmetry);
  return rule;
}

// At both ends, in the middle, and where the section changes.
int storePositions(const MemberText& member) {
  struct Place {
    float value;
    int rule;
  };
  std::vector<Place> between;
  for (const PartText& part : member.parts)
    if (part.end < 1)
      between.push_back({static_cast<float>(part.end), storeRule(part.rule, "MAXIMUM")});
  if (std::ranges::count(between, 0.5f, &Place::value) == 0) between.push_back({0.5f, noRecord});
  std::ranges::sort(between, {}, &Place::value);

  const int atJoints = storeRule(member.rule, "BI-SYMMETRIC");
  std::vector<float> values = {0, 0};
  std::vector<std::string> texts = {"CHORD-SIDE", "BRACE-SIDE"};
  std::vector<int> rules = {atJoints, atJoints};
  for (const auto& [value, rule] : between) {
    values.push_back(value);
    texts.push_back("Section");
    rules.push_back(rule);
  }
  values.insert(values.end(), {1, 1});
  texts.insert(texts.end(), {"BRACE-SIDE", "CHORD-SIDE"});
  rules.insert(rules.end(), {atJoints, atJoints});

  const int list = create(positions);
  must(put(list, positions.values, values));
  must(put(list, positions.texts, texts));
  must(put(list, positions.scfs, rules));
  must(put(list, positions.curves, std::vector<std::string>(texts.size(), member.curve)));
  return list;
}

// Its elements get the next numbers.
void storeParts(const FrameText& frame, const MemberText& member, int record, int& number) {
  std::vector<std::string> names, endNames;
  std::vector<int> numbers;
  std::vector<float> ends;
  bool isNewElement = true;
  for (const PartText& part : member.parts) {
    names.push_back(frame.sections[part.section].name);
    endNames.push_back(part.endSection < 0 ? "" : frame.sections[part.endSection].name);
    numbers.push_back(isNewElement ? ++number : number);
    ends.push_back(static_cast<float>(part.end));
    isNewElement = part.isElementEnd;
  }
  must(put(record, members.sections, names));
  const bool hasCones =
      std::ranges::any_of(endNames, [](const auto& each) { return !each.empty(); });
  if (hasCones) must(put(record, members.endSections, endNames));
  must(put(record, members.elements, numbers));
  must(put(record, members.elementEnds, ends));
}

void storeMember(const FrameText& frame, const MemberText& member, int record) {
  const MemberAxes axes = axesOf(frame, member);
  std::vector<float> cosines;
  for (const auto& axis : {axes.x, axes.y, axes.z})
    cosines.insert(cosines.end(), axis.begin(), axis.end());
  constexpr float fixity = 0.7f, computeGap = 2;
  const bool isByHand = member.joint != "GEOMETRY" && member.joint != "LOADPATH";
  if (isByHand) {
    const int type = create(jointTypes);
    must(put(type, jointTypes.names, std::vector{member.joint}));
    must(put(type, jointTypes.shares, std::vector<float>{100}));
    put(record, members.jointTypes, std::vector<int>(2, type));
  }
  const std::vector<float> gaps = {0, 0, 0, 0, 0, computeGap, 0, 0, 0, 0, 0, 0, computeGap, 0};
  const std::vector<std::string> lengths(6, "LENGTH-BETWEEN-JOINTS");
  std::vector<float> offsets;
  for (const auto& each : member.offsets) offsets.insert(offsets.end(), each.begin(), each.end());
  put(record, members.roles, member.roles, members.axes, cosines, members.texts, lengths,
      members.reals, std::vector<float>{0, 0, 0, fixity, fixity, 0, 0}, members.positions,
      storePositions(member), members.jointDefinitions,
      std::vector<std::string>(2, isByHand ? "MANUAL" : member.joint), members.gaps, gaps,
      members.material, DSKEYC(materials.name, "STEEL"), members.eccentricities, offsets,
      members.chordLengths, std::vector<float>{-1, -1});
}

// All braces of a joint sit on the first member that is a chord there.
void storeChords() {
  for (const int joint : recordsOf(joints)) {
    const std::vector<int> all = get(joint, joints.members);
    const auto isChord = [&](int member) { return CJMSTA(member, joint) == "CHORD"; };
    const auto chord = std::ranges::find_if(all, isChord);
    for (const int member : all) {
      if (CJMSTA(member, joint) != "BRACE") continue;
      if (chord == all.end()) throw "Joint " + FGTJNM(joint) + " has a brace and no chord";
      std::vector<int> chords = get(member, members.chords);
      chords[MEMEND(member, joint) - 1] = *chord;
      put(member, members.chords, chords);
    }
  }
}

void storeOverlaps(const FrameText& frame) {
  for (const MemberText& member : frame.members) {
    if (member.below.empty()) continue;
    const int brace = DSKEYC(members.name, member.name), below = DSKEYC(members.name, member.below);
    const std::optional<int> joint = CJMCOM(brace, below);
    if (!joint) throw "Member " + member.name + " does not meet " + member.below;
    std::vector<int> chords = get(brace, members.chords);
    chords[MEMEND(brace, *joint) - 1] = below;
    put(brace, members.chords, chords);
  }
}

void storeStructure(const FrameText& frame) {
  const int steel = create(materials);
  put(steel, materials.name, "STEEL", materials.values,
      std::vector<float>{static_cast<float>(frame.elasticity)});
  storeSections(frame);
  std::vector<int> jointRecords;
  for (const JointText& joint : frame.joints) {
    jointRecords.push_back(create(joints));
    put(jointRecords.back(), joints.name, joint.name, joints.place, joint.place);
  }
  int number = 0;
  for (const MemberText& member : frame.members) {
    const int record = create(members);
    const std::vector<int> ends = {jointRecords[member.joints[0]], jointRecords[member.joints[1]]};
    put(record, members.name, member.name, members.joints, ends);
    for (const int joint : ends) must(append(joint, joints.members, std::vector<int>{record}));
    storeMember(frame, member, record);
    storeParts(frame, member, record, number);
  }
  storeChords();
  storeOverlaps(frame);
}

// The tables that every directory with settings, sets or dynamic arrays has.
void defineCommonTables() {
  DEIDDF();
  dedydf();
}

void openDirectory(int unit, int number) {
  DirectoryShape shape{.title = "Frame", .tables = 144, .fields = 432, .words = 0};
  if (DSDIRO(unit, number, DirectoryMode::Create, shape) != Opening::Done) must(Status::Failed);
  defineCommonTables();
}

}  // namespace

std::string fillModel(const FrameText& frame, const std::string& resultsFile) {
  const int unit = DSCDIR().unit;
  try {
    defineCommonTables();
    DAADMT();
    DADEFT();
    defineFrameTables();
    EFTBFD();
    must(DSDIRU(unit, 1));
    must(DEIDRG());
    DASDIR(DSCDIR());
    Session session{"LORIMBECK", "1", 2, "Frame"};
    must(DASESS(SessionAction::Init, session));

    storeSettings(frame);
    storeCases(frame);
    const int loadSet = create(loadSets), superelement = create(superelements);
    put(loadSet, loadSets.name, "WAVES", loadSets.file, 1, loadSets.fileName, resultsFile);
    put(superelement, superelements.name, "FRAME", superelements.directory, superelementTables,
        superelements.number, 1, superelements.unitsPerMetre,
        static_cast<float>(frame.unitsPerMetre));

    const DirectoryName first = DSCDIR();
    openDirectory(unit, superelementTables);
    defineSuperelementTables();
    DMDTB();
    must(DSDIRU(unit, superelementTables));
    must(DEIDRG());
    storeStructure(frame);
    must(DSSDIR(first));
  } catch (const std::string& problem) {
    return problem;
  } catch (const std::out_of_range&) {
    return "A setting has a number that is too large";
  }
  return "";
}

}  // namespace makeframe
