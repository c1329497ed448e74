#include "makeframe/make_frame.h"

#include <cmath>
#include <filesystem>
#include <fstream>
#include <set>

#include "base/files.h"
#include "database/model_file.h"
#include "platform/disc_file.h"

namespace makeframe {
namespace {

using Vector = std::array<double, 3>;

Vector cross(const Vector& a, const Vector& b) {
  return {a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
}

Vector unit(const Vector& a) {
  const double length = std::hypot(a[0], a[1], a[2]);
  return {a[0] / length, a[1] / length, a[2] / length};
}

std::string writeModel(const FrameText& frame, const std::string& name) {
  using namespace korvelt;
  constexpr int modelUnit = 12;
  int directories = 10;
  DirectoryShape shape{.title = "Frame", .tables = 144, .fields = 432, .words = largestSpace};
  if (DSDBFO(modelUnit, FileStatus::Create, name + ".MOD", directories) != Opening::Done)
    return "Cannot create " + name + ".MOD";
  std::string problem = "Cannot write " + name + ".MOD";
  if (DSDIRO(modelUnit, 1, DirectoryMode::Create, shape) == Opening::Done)
    problem = fillModel(frame, std::filesystem::path(name + ".ZUN").filename());
  const Status closed = DSDBFS(modelUnit, problem.empty() ? CloseMode::SaveAll : CloseMode::Remove);
  return problem.empty() && closed != Status::Ok ? "Cannot write " + name + ".MOD" : problem;
}

}  // namespace

std::vector<double> directionsOf(const FrameText& frame) {
  std::set<double> directions;
  for (const ForcesText& each : frame.forces) directions.insert(each.direction);
  return {directions.begin(), directions.end()};
}

std::array<std::array<float, 3>, 2> endsOf(const FrameText& frame, const MemberText& member) {
  std::array<std::array<float, 3>, 2> ends = member.offsets;
  for (int end = 0; end < 2; ++end)
    for (int k = 0; k < 3; ++k) ends[end][k] += frame.joints[member.joints[end]].place[k];
  return ends;
}

MemberAxes axesOf(const FrameText& frame, const MemberText& member) {
  const auto [from, to] = endsOf(frame, member);
  const Vector way = {double(to[0]) - from[0], double(to[1]) - from[1], double(to[2]) - from[2]};
  MemberAxes axes{.x = unit(way), .length = std::hypot(way[0], way[1], way[2])};
  const bool isUpright = std::abs(axes.x[2]) > 0.999;
  const std::array<float, 3> usual = {isUpright ? 1.0f : 0, 0, isUpright ? 0 : 1.0f};
  axes.up = member.up.value_or(usual);
  axes.y = unit(cross({axes.up[0], axes.up[1], axes.up[2]}, axes.x));
  axes.z = cross(axes.x, axes.y);
  return axes;
}

std::string makeFrame(std::string_view text, const std::string& name) {
  FrameText frame;
  if (std::string problem = readFrameText(text, frame); !problem.empty()) return problem;
  if (!frame.joints.empty()) {
    if (std::string problem = writeModel(frame, name); !problem.empty()) return problem;
  }
  // An older model, which is kept as a copy, needs its own results.
  const std::string results = name + ".ZUN";
  (void)korvelt::UTBACK(results, results + ".bak");
  std::ofstream file(results, std::ios::binary | korvelt::onlyNewFile);
  const bool isNew = file.is_open();
  file << resultsOf(frame);
  file.close();
  if (file) return "";
  std::error_code ignored;
  if (isNew) std::filesystem::remove(results, ignored);
  std::filesystem::remove(name + ".MOD", ignored);
  return "Cannot write " + results;
}

}  // namespace makeframe
