// The frame of the structure that came with the model, and its results file. All other routines of
// app/structure/ and the frame's dialogs build on these.
//
// A model without a frame may open a results file for itself (IMDOPN); it stays open for the run.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/common/model_status.h"
#include "base/status.h"
#include "database/setting_groups.h"
#include "frame/model/superelements.h"

namespace korvelt {

inline constexpr std::string_view noSuperelement = "$NONE";

inline constinit const struct FrameSettings : SettingGroup {
  Setting<bool> labelsPoints{*this, "IMD DIS LAB FAP"};  // what displays name
  Setting<bool> labelsJoints{*this, "IMD DIS LAB JNT"};
  Setting<bool> labelsMembers{*this, "IMD DIS LAB MEM"};
  Setting<bool> labelsChordsAndBraces{*this, "IMD DIS LAB CHB"};
  Setting<bool> labelsLocalAxes{*this, "IMD DIS LAB LCS"};
  Setting<int> lastForceFunction{*this, "IMD TRF NUM"};  // counts those with numbered names
  Setting<std::string> superelement{*this, currentSuperelement.key(), noSuperelement};
  // The fingerprint of the results behind early transfer functions, which don't keep it themselves.
  Setting<int> earlyForces{*this, "IMD FIL RIF SUM"};
  Setting<bool> fileIsOpen{*this, "IMD FIL RIF OPEN", false, AtOpening::Reset};
  Setting<std::string> look{*this, "IMD DIS PRE TYP", "Wireframe", AtOpening::Reset};  // or Hidden
  Setting<float> resolution{*this, "IMD DIS PRE RES", 1.0, AtOpening::Reset};
} frameSettings;

// By what the SCFs between crown and saddle are multiplied, in and out of plane; none: 1.
inline constexpr ListSetting<float> bendingFactors{"BENDING SCF FAC"};

enum class FrameFact {
  HasFrame,
  HasResultsFile,  // one is open
  IsDrawn,         // it is the last display
  ShowsFatiguePoints,
  ShowsJointNames,
  ShowsMemberNames,
  ShowsChordsAndBraces,
  ShowsLocalAxes
};
bool IMDCHK(FrameFact fact);

// After this the frame doesn't count as drawn, and PLOT has nothing of it to repeat.
void forgetDrawnFrame();

// Makes the tables of the current superelement current for as long as it lives. Without a frame it
// does nothing, and message lines tell why.
class InSuperelement {
 public:
  InSuperelement();
  explicit operator bool() const { return inside_.has_value(); }

 private:
  std::optional<InDirectory> inside_;
};

// The names in one of the lists of the frame: "IMDjnt" joints, "IMDjtt" those with braces, "IMDmem"
// members, "IMDjns" and "IMDmms" sets of them. None without a frame.
std::vector<std::string> IMDLST(std::string_view list);

// Opens a results file: prefix + name + "." + format, of which only "ZUN" can be read. Leaves a
// message in either case. Failed after a recorded error; a file that was open stays so.
Status IMDOPN(std::string_view prefix, std::string_view name, std::string_view format);

// Raises the flags by which menus offer what needs a frame or a results file.
void IMDFSX();

// Installs the settings of the frame's displays, and opens the frame with its results file. Without
// that file the frame can still be used, and a message tells. Failed after a message: the frame is
// damaged.
Status IMDINI(ModelStatus status);

}  // namespace korvelt
