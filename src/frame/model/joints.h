// The joints of the current superelement, and how members meet there.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace korvelt {

// The joint with this name; noRecord when there is none, or no frame.
int FGTJAD(std::string_view name);
std::string FGTJNM(int joint);
std::array<float, 3> FGTJXY(int joint);

std::vector<std::array<float, 3>> placesOfJoints();

// The box around places, such as those of all joints. `empty` when there are none.
struct FrameBox {
  bool empty = true;
  std::array<float, 3> centre{};
  float halfSize = 0;  // half its diagonal
};
FrameBox FGTBOX(const std::vector<std::array<float, 3>>& places);

// Which end of a member, 1 or 2, is at the joint; 0: none.
int MEMEND(int member, int joint);

// "CHORD", "BRACE", "LEG", "PILE", "NONE" or "UNDEF"; blank when the member does not end there.
std::string_view CJMSTA(int member, int joint);

struct BraceEnd {
  int brace = -1;
  int end = 0;  // of the brace, 1 or 2
  int chord = -1;

  float position() const { return end == 1 ? 0.0f : 1.0f; }  // on the brace
};

// The braces at a joint with the chord on which they sit, in the order of its members. Where braces
// overlap, one may sit on another.
std::vector<BraceEnd> FGTJBR(int joint);

struct JointChords {
  int first = -1, second = -1;  // -1: none
  float position = 0;           // of the joint on the first
};
JointChords CJACRC(int joint);

// On what a brace is welded there: on the chords of the joint, or on another brace.
JointChords chordsBelow(int joint, int brace);

// In radians. c is the chord's axis, b that of the brace, away from the joint.
struct BraceAngles {
  float psi = 0;    // turns the brace's local axes into the plane of brace and chord (FGTROT)
  float theta = 0;  // between both axes, up to 90 degrees
  float phi = 0;    // of the brace around the chord
};
BraceAngles CJBANG(int joint, int brace, int chord);

// Turns the components 2, 3 and 5, 6 of a member's forces about its axis.
void FGTROT(float angle, std::array<float, 6>& forces);

// The joint that two members share; nothing when they share none or both.
std::optional<int> CJMCOM(int member1, int member2);

}  // namespace korvelt
