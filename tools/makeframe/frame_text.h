// The text from which makeframe makes a frame; examples/jacket.frame shows it.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace makeframe {

struct SectionText {
  std::string name, type;
  std::array<double, 20> dimensions{};
};

struct JointText {
  std::string name;
  std::array<float, 3> place{};
};

// A stretch of a member with a section of its own. The next one may lie on the same element.
struct PartText {
  double end = 1;  // on the member, from 0 to 1
  int section = 0;
  int endSection = -1;       // of a cone
  std::string rule{};        // for the SCFs where it ends
  bool isElementEnd = true;  // the element ends with it
};

struct MemberText {
  std::string name;
  std::array<int, 2> joints{};  // from 0
  std::array<int, 2> roles{};
  std::vector<PartText> parts{};  // from end 1 to end 2
  std::string rule{}, curve{};
  std::string below{};                            // the brace that it overlaps and is welded to
  std::string joint = "GEOMETRY";                 // or LOADPATH, or the type of its joints: K
  std::optional<std::array<float, 3>> up{};       // on its side the local z axis lies
  std::array<std::array<float, 3>, 2> offsets{};  // from each joint to its end
};

// Per metre of wave amplitude. Several for the same member and direction add up.
struct ForcesText {
  int member = 0;
  double direction = 0;  // degrees
  double axial = 0;
  std::array<double, 2> momentY{}, momentZ{};  // at both ends
  double phase = 0;                            // degrees
};

struct ResponseText {  // a factor on all forces
  double frequency = 0, real = 0, imaginary = 0;
};

struct SettingText {
  std::string key;
  std::vector<std::string> values{};
  bool isText = false;
};

struct RecordText {
  std::string name;
  std::vector<float> values;
};

struct FrameText {
  double unitsPerMetre = 1, elasticity = 2.1e11;
  std::vector<SectionText> sections;
  std::vector<JointText> joints;
  std::vector<MemberText> members;
  std::vector<ForcesText> forces;
  std::vector<ResponseText> responses;
  std::vector<SettingText> settings;
  std::vector<RecordText> records;
};

// Returns what is wrong, with the number of the line; nothing when all is well.
std::string readFrameText(std::string_view text, FrameText& frame);

}  // namespace makeframe
