#include "makeframe/frame_text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <sstream>
#include <stdexcept>

#include "frame/model/tables.h"

namespace makeframe {
namespace {

using korvelt::frame::role::chord, korvelt::frame::role::firstBrace, korvelt::frame::role::leg,
    korvelt::frame::role::none, korvelt::frame::role::pile;

struct Word {
  std::string text;
  bool quoted = false;
};

using Words = std::vector<Word>;

Words wordsOf(std::string_view line) {
  Words words;
  while (true) {
    line.remove_prefix(std::min(line.find_first_not_of(" \t\r"), line.size()));
    if (line.empty() || line.front() == '#') return words;
    const bool quoted = line.front() == '"';
    if (quoted) line.remove_prefix(1);
    const std::size_t end = line.find_first_of(quoted ? "\"" : " \t\r");
    if (quoted && end == line.npos) throw std::invalid_argument("a quote is not closed");
    words.push_back({std::string(line.substr(0, end)), quoted});
    line.remove_prefix(std::min(end + (quoted ? 1 : 0), line.size()));
    if (end == line.npos) return words;
  }
}

double number(const Word& word) {
  double value = 0;
  const char* end = word.text.data() + word.text.size();
  const auto [stop, error] = std::from_chars(word.text.data(), end, value);
  if (error != std::errc() || stop != end || !std::isfinite(static_cast<float>(value)))
    throw std::invalid_argument("\"" + word.text + "\" is no number");
  return value;
}

std::string name(const Word& word) {
  if (word.text.empty() || word.text.size() > 8)
    throw std::invalid_argument("\"" + word.text + "\": names have 1 to 8 characters");
  return word.text;
}

template <class Named>
int find(const std::vector<Named>& all, const Word& word) {
  const auto found = std::ranges::find(all, word.text, &Named::name);
  if (found == all.end()) throw std::invalid_argument("\"" + word.text + "\" is not known");
  return static_cast<int>(found - all.begin());
}

template <class Named>
void add(std::vector<Named>& all, Named item) {
  if (std::ranges::count(all, item.name, &Named::name) > 0)
    throw std::invalid_argument("there are two with the name " + item.name);
  all.push_back(std::move(item));
}

int roleOf(const Word& word) {
  const std::map<std::string, int> roles = {
      {"CHORD", chord}, {"BRACE", firstBrace}, {"LEG", leg}, {"PILE", pile}, {"NONE", none}};
  const auto found = roles.find(word.text);
  if (found == roles.end()) throw std::invalid_argument("\"" + word.text + "\" is no role");
  return found->second;
}

void readUnit(const Words& words, FrameText& frame) {
  frame.unitsPerMetre = number(words[1]);
  frame.elasticity = number(words[2]);
  if (frame.unitsPerMetre <= 0) throw std::invalid_argument("a unit is above 0");
}

void readSection(const Words& words, FrameText& frame) {
  SectionText section{name(words[1]), name(words[2])};
  if (words.size() - 3 > section.dimensions.size()) throw std::invalid_argument("too many values");
  std::transform(words.begin() + 3, words.end(), section.dimensions.begin(), number);
  add(frame.sections, section);
}

void readJoint(const Words& words, FrameText& frame) {
  JointText joint{name(words[1])};
  for (int k = 0; k < 3; ++k) joint.place[k] = static_cast<float>(number(words[2 + k]));
  add(frame.joints, joint);
}

// What stands behind "name=", for the names that a statement may have.
std::map<std::string, std::string> optionsOf(const Words& words, std::size_t first,
                                             std::initializer_list<std::string_view> names) {
  std::map<std::string, std::string> options;
  for (std::size_t k = first; k < words.size(); ++k) {
    const std::string& text = words[k].text;
    const std::string name = text.substr(0, text.find('='));
    if (std::ranges::count(names, name) == 0 || name.size() == text.size())
      throw std::invalid_argument("\"" + text + "\" is no option here");
    options[name] = text.substr(name.size() + 1);
  }
  return options;
}

std::array<float, 3> vectorOf(const std::string& text) {  // x,y,z
  std::istringstream parts(text);
  std::array<float, 3> vector{};
  for (float& each : vector) {
    std::string part;
    std::getline(parts, part, ',');
    each = static_cast<float>(number({part}));
  }
  if (!parts.eof()) throw std::invalid_argument("\"" + text + "\" is not x,y,z");
  return vector;
}

void readMember(const Words& words, FrameText& frame) {
  MemberText member{name(words[1]),
                    {find(frame.joints, words[2]), find(frame.joints, words[3])},
                    {roleOf(words[5]), roleOf(words[6])},
                    {{.section = find(frame.sections, words[4])}}};
  if (frame.joints[member.joints[0]].place == frame.joints[member.joints[1]].place)
    throw std::invalid_argument("the member has no length");
  auto options = optionsOf(words, 7, {"rule", "curve", "on", "joint", "up", "offset1", "offset2"});
  member.rule = options["rule"];
  member.curve = options["curve"];
  member.below = options["on"];
  if (options.contains("joint")) member.joint = options["joint"];
  if (options.contains("up")) member.up = vectorOf(options["up"]);
  if (options.contains("offset1")) member.offsets[0] = vectorOf(options["offset1"]);
  if (options.contains("offset2")) member.offsets[1] = vectorOf(options["offset2"]);
  add(frame.members, member);
}

// Cuts a stretch off the part that reaches to end 2.
void readPart(const Words& words, FrameText& frame) {
  std::vector<PartText>& parts = frame.members[find(frame.members, words[1])].parts;
  auto options = optionsOf(words, 4, {"to", "rule", "element"});
  PartText part{.end = number(words[2]),
                .section = find(frame.sections, words[3]),
                .rule = options["rule"],
                .isElementEnd = !options.contains("element")};
  if (!part.isElementEnd && options["element"] != "goes-on")
    throw std::invalid_argument("\"" + options["element"] + "\": an element ends or goes-on");
  if (options.contains("to")) part.endSection = find(frame.sections, {options["to"]});
  const double start = parts.size() > 1 ? parts[parts.size() - 2].end : 0;
  if (!(part.end > start && part.end < 1))
    throw std::invalid_argument("a part ends behind the one before it, and before 1");
  parts.insert(parts.end() - 1, part);
}

void readForces(const Words& words, FrameText& frame) {
  const auto value = [&](int k) { return number(words[k]); };
  frame.forces.push_back({find(frame.members, words[1]),
                          value(2),
                          value(3),
                          {value(4), value(6)},
                          {value(5), value(7)},
                          words.size() > 8 ? value(8) : 0});
}

void readResponse(const Words& words, FrameText& frame) {
  frame.responses.push_back({number(words[1]), number(words[2]), number(words[3])});
  if (frame.responses.back().frequency <= 0) throw std::invalid_argument("a frequency is above 0");
}

void readSetting(const Words& words, FrameText& frame) {
  SettingText setting{.key = words[1].text, .values = {}, .isText = words[2].quoted};
  for (std::size_t k = 2; k < words.size(); ++k) {
    if (!setting.isText) number(words[k]);
    setting.values.push_back(words[k].text);
  }
  frame.settings.push_back(setting);
}

void readRecord(const Words& words, FrameText& frame) {
  RecordText record{name(words[1]), {}};
  for (std::size_t k = 2; k < words.size(); ++k)
    record.values.push_back(static_cast<float>(number(words[k])));
  frame.records.push_back(record);
}

struct Statement {
  std::string_view name;
  std::size_t least, most;  // words behind the name
  void (*read)(const Words&, FrameText&);
};
constexpr Statement statements[] = {
    {"unit", 2, 2, readUnit},          {"section", 3, 22, readSection},
    {"joint", 4, 4, readJoint},        {"member", 6, 13, readMember},
    {"part", 3, 6, readPart},          {"forces", 7, 8, readForces},
    {"response", 3, 3, readResponse},  {"setting", 2, 1000, readSetting},
    {"record", 1, 100000, readRecord},
};

void readLine(std::string_view line, FrameText& frame) {
  const Words words = wordsOf(line);
  if (words.empty()) return;
  const auto statement = std::ranges::find(statements, words[0].text, &Statement::name);
  if (statement == std::end(statements))
    throw std::invalid_argument("\"" + words[0].text + "\" is no statement");
  const std::size_t count = words.size() - 1;
  if (count < statement->least || count > statement->most)
    throw std::invalid_argument("wrong number of values");
  statement->read(words, frame);
}

}  // namespace

std::string readFrameText(std::string_view text, FrameText& frame) {
  std::istringstream lines{std::string(text)};
  int count = 0;
  for (std::string line; std::getline(lines, line);) {
    ++count;
    try {
      readLine(line, frame);
    } catch (const std::invalid_argument& error) {
      return "Line " + std::to_string(count) + ": " + error.what();
    }
  }
  return "";
}

}  // namespace makeframe
