// How a dialog callback of the application is written:
//
//   Answer CMNDFX(std::string_view action) {
//     return dialogCallback("CMNDFX", action, [](DialogCall& call) {
//       if (!call.has("+CMN+Lif+")) return call.unknownAction();
//       float start, end;
//       if (call.has("+Upd")) { ... return Status::Ok; }
//       if (!call.get("StrT", "Start of service life", start) ||
//           !call.get("EndT", "End of service life", end))
//         return Status::Failed;
//       return setCMNLIF({start, end});  // leaves a message when it fails
//     });
//   }
//
// A dialog stays open unless the body returns `Ok`. It returns partlyDone() where a part could not
// be done, a message has said so, and the rest stands. Around it the call is traced, and afterwards
// the message that routines have left is shown, as loudly as the status that they recorded asks
// for.
//
// On "+Upd" it fills in what belongs to the object that is chosen, and undefines (XSUNDF) what that
// object lacks: the fields still hold the values of the one before. The test AppliedDialogs tries
// every dialog with several objects.
#pragma once

#include <string_view>

#include "base/call_registry.h"
#include "base/function_ref.h"
#include "base/status.h"
#include "ui/dialogs/dialog_values.h"

namespace korvelt {

// Records, as an error of `routine`, why a value could not be read from a dialog or written to it.
// The person knows the value by its label.
void KRVXST(std::string_view routine, std::string_view ident, std::string_view label,
            ValueRead read);

class DialogCall {
 public:
  DialogCall(std::string_view callback, std::string_view text) : action(text), routine_(callback) {}

  // What the person does, such as "Def+CMN+Lif+Acc".
  const std::string_view action;
  bool has(std::string_view part) const { return action.find(part) != action.npos; }

  // Reads a value of the dialog. False when there is none; the reason is recorded then, and the
  // callback fails.
  template <typename Value>
  bool get(std::string_view ident, std::string_view label, Value& value) {
    return isRead(ident, label, readValue(ident, value));
  }

  // For every action text that the callback doesn't know.
  Status unknownAction();

  // Another callback does what this one was asked.
  Status handOn(Callback other) const {
    return other(action) == Answer::Done ? Status::Ok : Status::Failed;
  }

 private:
  friend Answer dialogCallback(std::string_view, std::string_view,
                               FunctionRef<Status(DialogCall&)>);

  static ValueRead readValue(std::string_view ident, std::string& value) {
    return XSGTXT(ident, value);
  }
  static ValueRead readValue(std::string_view ident, int& value) { return XSGINT(ident, value); }
  static ValueRead readValue(std::string_view ident, float& value) { return XSGREA(ident, value); }
  static ValueRead readValue(std::string_view ident, double& value) { return XSGDBL(ident, value); }
  static ValueRead readValue(std::string_view ident, bool& value) { return XSGLOG(ident, value); }
  static ValueRead readValue(std::string_view ident, std::vector<std::string>& values) {
    return XSGTVC(ident, values);
  }
  static ValueRead readValue(std::string_view ident, std::vector<int>& values) {
    return XSGIVC(ident, values);
  }
  static ValueRead readValue(std::string_view ident, std::vector<float>& values) {
    return XSGRVC(ident, values);
  }
  static ValueRead readValue(std::string_view ident, std::vector<double>& values) {
    return XSGDVC(ident, values);
  }

  bool isRead(std::string_view ident, std::string_view label, ValueRead read);

  std::string_view routine_;
  bool programmingError_ = false;  // told without a message box
};

// For the last or only item that a callback fills in: it shows the value, or nothing when that is
// empty.
Status fillIn(std::string_view ident, std::string_view text);
Status fillIn(std::string_view ident, const std::vector<std::string>& texts);
Status leaveEmpty(std::string_view ident);

// The command is in the journal, and counts as refused for the exit code.
Status partlyDone();

Answer dialogCallback(std::string_view routine, std::string_view action,
                      FunctionRef<Status(DialogCall&)> body);

}  // namespace korvelt
