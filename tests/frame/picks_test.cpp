// A person points at the joints and members of the example jacket, in each picture that shows them.
#include <algorithm>

#include "drawing/displays.h"
#include "drawing/session.h"
#include "drawing/view.h"
#include "frame/display/frame_display.h"
#include "frame/frame_fixture.h"
#include "frame/model/members.h"
#include "frame/model/selections.h"
#include "graphics/kernel/mapping.h"
#include "support/places.h"
#include "support/shown_picture.h"

namespace korvelt {
namespace {

SpacePoint spacePoint(const std::array<float, 3>& p) { return {p[0], p[1], p[2]}; }

class FramePicks : public FrameTest {
 protected:
  void SetUp() override {
    openFrame(readFile(projectFile("examples/jacket.frame")));
    PVINIT("", "", "");
    ASSERT_EQ(PVNDIS(DisplayType::View3D, "frame"), Status::Ok);
    const FrameBox box = FGTBOX(placesOfJoints());
    const auto range = [&](int k) {
      return Range{box.centre[k] - box.halfSize, box.centre[k] + box.halfSize};
    };
    ASSERT_EQ(PVSWIN(DisplayType::View3D, "frame", {range(0), range(1), range(2)}), Status::Ok);
    ASSERT_EQ(SELMEM("ALL"), Status::Ok);
    ASSERT_EQ(SELJNT("ALL"), Status::Ok);
  }

  // Afterwards `pageOf` tells where a place of the frame is seen.
  void draw(bool (*contents)()) {
    ASSERT_EQ(PVBDRW(), Status::Ok);
    ASSERT_EQ(PVBDIS(DisplayType::View3D, "frame"), Status::Ok);
    EXPECT_TRUE(contents());
    const auto seen = [](SpacePoint p) {
      const SpacePoint at = GXVP2W(GXTR3D(p));
      return PagePoint{at.x, at.y};
    };
    joints.clear();
    for (const int joint : SELJFS("ALL")) joints[FGTJNM(joint)] = seen(spacePoint(FGTJXY(joint)));
    PVEDIS();
    EXPECT_EQ(PVEDRW(), Status::Ok);
  }

  // What is picked at a share of each member.
  std::string memberAt(const MemberNames& names, double share) {
    const PagePoint a = joints[names.joint1], b = joints[names.joint2];
    screen.click = PagePoint{a.x + share * (b.x - a.x), a.y + share * (b.y - a.y)};
    return pickedMember();
  }

  ShownPicture screen;
  std::map<std::string, PagePoint> joints;
};

TEST_F(FramePicks, FindWhatTheyAreMeantFor) {
  const struct {
    std::string_view name;
    bool (*contents)();
    double share;              // of each member, where it is pointed at
    double otherwise = share;  // where another one covers it there
  } pictures[] = {
      {"members", [] { return DSPMSL({}, {}); }, 0.4},
      {"joints", [] { return DSPJSL({}); }, 0.2},
      {"elements", [] { return DSPSEL({}); }, 0.4},
      {"solids", [] { return DSPMSL({.solid = true}, {}); }, 0.4, 0.25},
  };
  for (const auto& picture : pictures) {
    SCOPED_TRACE(picture.name);
    draw(picture.contents);
    EXPECT_EQ(joints.size(), 13U);
    for (const auto& [name, place] : joints) {
      screen.click = place;
      EXPECT_EQ(pickedJoint(), name);
    }
    for (const int member : SELMFS("ALL")) {
      const MemberNames names = FGTMJN(member);
      const std::string picked = memberAt(names, picture.share);
      if (picked != names.member) {
        EXPECT_EQ(memberAt(names, picture.otherwise), names.member) << "nor " << picked;
      }
    }
  }
}

// Seen from a side, two faces of the jacket cover each other.
TEST_F(FramePicks, FindTheNearestOfWhatCoversEachOther) {
  const struct {
    double eye;
    std::string bottom, left, right;  // of the face in front
  } sides[] = {{-1, "H12B", "101", "201"}, {1, "H43B", "301", "401"}};
  bool (*const pictures[])() = {[] { return DSPMSL({}, {}); },
                                [] { return DSPMSL({.solid = true}, {}); },
                                [] { return DSPSEL({}); }};
  for (const auto contents : pictures)
    for (const auto& [eye, bottom, left, right] : sides) {
      draw(contents);
      ASSERT_TRUE(lookFrom({0, eye, 0}));
      draw(contents);
      for (const char* joint : {"101", "301", "201", "401"}) {
        screen.click = joints[joint];
        EXPECT_TRUE(pickedJoint() == left || pickedJoint() == right) << pickedJoint();
      }
      for (const double share : {0.23, 0.4, 0.61, 0.77})
        EXPECT_EQ(memberAt(FGTMJN(SELMFS(bottom).front()), share), bottom);
    }
}

}  // namespace
}  // namespace korvelt
