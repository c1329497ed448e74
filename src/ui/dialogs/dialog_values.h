// The values of the dialog at hand, by the Idents of its items. Before a callback runs, every item
// writes its value here; the callback reads and changes values; afterwards the items read them back
// (activation/callback_exchange.h does both).
//
//   Answer CMNDFX(std::string_view action) {
//     double life;
//     if (XSTEST(Inquiry::Acc, action) && XSGDBL("Life", life)) ...
//
// A value is undefined when its field was left empty.
// Code: dialog_values.cpp (the store and its types), dialog_value_texts.cpp (values as texts)
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "ui/dialogs/value_types.h"

namespace korvelt {

// --- For callbacks ---

// Whether a value was read; where it wasn't, the last argument keeps what it held, and there is a
// reason, with the number that messages show. Another type and a missing element are also reported.
struct [[nodiscard]] ValueRead {
  enum class Reason {
    None = 0,
    NoValue = 1,
    OtherType = -2,  // than asked for
    NoSuchElement = -3,
    NotValid = -11,  // the text is no value of this type
    Other = -90
  };
  Reason reason = Reason::None;

  constexpr explicit operator bool() const { return reason == Reason::None; }
  // A missing value is the normal answer for a field that was left empty; all else is an error.
  constexpr bool isMissing() const { return reason == Reason::NoValue; }
  constexpr bool isError() const { return reason != Reason::None && !isMissing(); }
};

void XSPTXT(std::string_view ident, std::string_view text);
void XSPINT(std::string_view ident, int value);
void XSPREA(std::string_view ident, float value);
void XSPDBL(std::string_view ident, double value);
void XSPLOG(std::string_view ident, bool value);
void XSPTVC(std::string_view ident, std::span<const std::string> texts);
void XSPIVC(std::string_view ident, std::span<const int> values);
void XSPRVC(std::string_view ident, std::span<const float> values);
void XSPDVC(std::string_view ident, std::span<const double> values);

ValueRead XSGTXT(std::string_view ident, std::string& text);
ValueRead XSGINT(std::string_view ident, int& value);
ValueRead XSGREA(std::string_view ident, float& value);
ValueRead XSGDBL(std::string_view ident, double& value);
ValueRead XSGLOG(std::string_view ident, bool& value);
ValueRead XSGTVC(std::string_view ident, std::vector<std::string>& texts);
ValueRead XSGIVC(std::string_view ident, std::vector<int>& values);
ValueRead XSGRVC(std::string_view ident, std::vector<float>& values);
ValueRead XSGDVC(std::string_view ident, std::vector<double>& values);
// One text of several, counted from 1.
ValueRead XSGTV1(std::string_view ident, int index, std::string& text);
// How many values stand under an Ident; 0 when there is none.
int XSGNVL(std::string_view ident);

// Leaves the item without a value.
void XSUNDF(std::string_view ident);
// Show a value, or that there is none.
void showText(std::string_view ident, std::string_view text);
void showTexts(std::string_view ident, const std::vector<std::string>& texts);
void showNumbers(std::string_view ident, const std::vector<double>& numbers);

// The validation state of an item: -1 it applies, 0 it does not. An item that says Validate in the
// description is offered only while its state is -1.
void XSPVAL(std::string_view ident, int state);
int XSGVAL(std::string_view ident);

// Asks the environment to raise or clear a flag, to set or clear a state, after the callback.
void XSSETF(std::string_view flag);
void XSCLRF(std::string_view flag);
void XSSETS(std::string_view state);
void XSCLRS(std::string_view state);

// After a refused accept in line mode: how many steps the command goes back.
void XSNTRY(int steps);

// What a callback can ask about its call.
enum class Inquiry {
  Acc,  // does this action text end so: accept, update, fill a list, pick
  Upd,
  Fil,
  Pck,
  Flag,      // is this application flag raised
  AppState,  // is this application state set
  Ident,     // does the dialog have an item with this Ident, with or without a value
  Txt,       // does the value under this Ident have this type
  Int,
  Rea,
  Dbl,
  Tvc,
  Ivc,
  Rvc,
  Dvc
};
bool XSTEST(Inquiry question, std::string_view text);

// Removes all values.
void XSCLRB();

// How much is reported about the use of the values: 0 errors, 1 values that items could not take,
// 2 missing values too.
void XSSPSW(int level);
int XSGPSW();

// --- For the environment ---

// Removes the value and the mark that it is undefined: the dialog has no such item.
void QuAiDelete(std::string_view ident);
bool QuAiExists(std::string_view ident);

// The steps that the last callback has asked for with XSNTRY, once.
int takeStepsBack();

// While it lives, callbacks get an empty store of their own, and the values of the dialog at hand
// wait. Does not nest.
class SeparateDialogValues {
 public:
  SeparateDialogValues();
  ~SeparateDialogValues();
  SeparateDialogValues(const SeparateDialogValues&) = delete;
};

// Values as the texts that items hold, and back.
ValueRead QuAiGetValAsText(std::string_view ident, ValueType type, std::string& text);
ValueRead QuAiGetVecAsText(std::string_view ident, ValueType type, Strings& texts);
ValueRead QuAiPutValFromText(std::string_view ident, ValueType type, std::string_view text);
ValueRead QuAiPutVecFromText(std::string_view ident, ValueType type, const Strings& texts);

// Writes all values to standard output, for the Debug menu.
void dumpDialogValues();

}  // namespace korvelt
