// The text from which makeframe makes a frame; examples/jacket.frame shows it.
#pragma once

#include <array>
#include <map>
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

struct MemberText {
  std::string name;
  std::array<int, 2> joints{};  // from 0
  int section = 0;
  std::array<int, 2> roles{};
  std::string rule{}, curve{};
  std::string below{};  // the brace that it overlaps and is welded to
};

// Per metre of wave amplitude.
struct ForcesText {
  int member = 0;
  double direction = 0;  // degrees
  double axial = 0;
  std::array<double, 2> momentY{}, momentZ{};  // at both ends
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
