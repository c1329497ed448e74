#include "ui/dialogs/dialog_values.h"

#include <utility>

#include "base/messages.h"
#include "base/text.h"
#include "base/text_list.h"
#include "base/value_buffers.h"

namespace korvelt {
namespace {

constexpr std::string_view stepsBack = "XS New Try";

int reports = 0;

// The value buffers that hold the values of the dialog at hand, and those of a callback that has
// nothing to do with it.
struct ValueStore {
  std::string_view name;
  bool isNew = true;
};
ValueStore dialogStore{"Quoran"}, separateStore{"Quoran separate"};
ValueStore* store = &dialogStore;

// Selects the store that is used now. An undefined value has a mark instead of an entry, so that
// the Ident is known to belong to the dialog.
struct DialogBuffer : SelectedBuffer {
  DialogBuffer() : SelectedBuffer(store->name) {
    if (std::exchange(store->isNew, false)) BfSetCase(true);
  }
};

std::string undefinedMark(std::string_view ident) { return "QuUndefined_" + std::string(ident); }
std::string validationKey(std::string_view ident) { return "QuValidate_" + std::string(ident); }

// The outcome of a buffer operation; a failure is reported.
ValueRead reported(bool isDone) {
  using enum ValueRead::Reason;
  if (isDone) return {};
  const int code = MSGGST().code;
  MSGUST(BoxFor::Nothing);
  return {code == noSuchKey       ? NoValue
          : code == otherType     ? OtherType
          : code == noSuchElement ? NoSuchElement
                                  : Other};
}

template <class Read>
ValueRead get(std::string_view ident, Read read) {
  const DialogBuffer buffer;
  if (reports < 2 && !BfFindKey(ident)) return {ValueRead::Reason::NoValue};
  return reported(read());
}

template <class Write>
void put(std::string_view ident, Write write) {
  const DialogBuffer buffer;
  if (reported(write())) BfDelVal(undefinedMark(ident));
}

void putTexts(std::string_view ident, std::span<const std::string> texts) {
  put(ident, [&] { return BfPutTvc(ident, texts); });
}

// What a callback can ask for: the Idents under which it leaves the names to set or to clear, and
// those of the opposite request.
struct Request {
  std::string_view ident;
  std::string_view opposite;
};
constexpr Request raiseFlag{"SetAppFlag", "ClrAppFlag"};
constexpr Request clearFlag{"ClrAppFlag", "SetAppFlag"};
constexpr Request setState{"SetAppState", "ClrAppState"};
constexpr Request clearState{"ClrAppState", "SetAppState"};

std::vector<std::string> textsOf(std::string_view ident) {
  std::vector<std::string> texts;
  (void)XSGTVC(ident, texts);
  return texts;
}

// The last request for a name counts.
void leaveRequest(const Request& request, std::string_view name) {
  name = trimEnd(name);
  if (name.empty()) return;
  std::vector<std::string> names = textsOf(request.ident);
  if (CsLstAddU(names, name, Case::Ignore)) putTexts(request.ident, names);
  names = textsOf(request.opposite);
  if (!CsLstRemove(names, name, Case::Ignore)) return;
  QuAiDelete(request.opposite);
  putTexts(request.opposite, names);
}

bool holdsName(std::string_view ident, std::string_view name) {
  const DialogBuffer buffer;
  const BufferEntry* entry = BfFindKey(ident);
  const auto* names = entry ? std::get_if<std::vector<std::string>>(&entry->value) : nullptr;
  return names && CsArrFindNc(name, *names) >= 0;
}

}  // namespace

void XSPTXT(std::string_view ident, std::string_view text) {
  put(ident, [&] { return BfPutTxt(ident, trimEnd(text)); });
}
void XSPINT(std::string_view ident, int value) {
  put(ident, [&] { return BfPutInt(ident, value); });
}
void XSPREA(std::string_view ident, float value) {
  put(ident, [&] { return BfPutRea(ident, value); });
}
void XSPDBL(std::string_view ident, double value) {
  put(ident, [&] { return BfPutDbl(ident, value); });
}
void XSPLOG(std::string_view ident, bool value) { XSPINT(ident, value ? 1 : 0); }
void XSPIVC(std::string_view ident, std::span<const int> values) {
  put(ident, [&] { return BfPutIvc(ident, values); });
}
void XSPRVC(std::string_view ident, std::span<const float> values) {
  put(ident, [&] { return BfPutRvc(ident, values); });
}
void XSPDVC(std::string_view ident, std::span<const double> values) {
  put(ident, [&] { return BfPutDvc(ident, values); });
}

void XSPTVC(std::string_view ident, std::span<const std::string> texts) {
  for (const Request& each : {raiseFlag, clearFlag, setState, clearState}) {
    if (ident != each.ident) continue;
    for (const std::string& name : texts) leaveRequest(each, name);
    return;
  }
  std::vector<std::string> trimmed;
  trimmed.reserve(texts.size());
  for (const std::string& text : texts) trimmed.emplace_back(trimEnd(text));
  putTexts(ident, trimmed);
}

ValueRead XSGTXT(std::string_view ident, std::string& text) {
  return get(ident, [&] { return BfGetTxt(ident, text); });
}
ValueRead XSGINT(std::string_view ident, int& value) {
  return get(ident, [&] { return BfGetInt(ident, value); });
}
ValueRead XSGREA(std::string_view ident, float& value) {
  return get(ident, [&] { return BfGetRea(ident, value); });
}
ValueRead XSGDBL(std::string_view ident, double& value) {
  return get(ident, [&] { return BfGetDbl(ident, value); });
}
ValueRead XSGLOG(std::string_view ident, bool& value) {
  int number;
  const ValueRead status = XSGINT(ident, number);
  if (status) value = number != 0;
  return status;
}
ValueRead XSGTVC(std::string_view ident, std::vector<std::string>& texts) {
  return get(ident, [&] { return BfGetTvc(ident, texts); });
}
ValueRead XSGIVC(std::string_view ident, std::vector<int>& values) {
  return get(ident, [&] { return BfGetIvc(ident, values); });
}
ValueRead XSGRVC(std::string_view ident, std::vector<float>& values) {
  return get(ident, [&] { return BfGetRvc(ident, values); });
}
ValueRead XSGDVC(std::string_view ident, std::vector<double>& values) {
  return get(ident, [&] { return BfGetDvc(ident, values); });
}
ValueRead XSGTV1(std::string_view ident, int index, std::string& text) {
  return get(ident, [&] { return BfGetTv1(ident, index - 1, text); });
}

int XSGNVL(std::string_view ident) {
  const DialogBuffer buffer;
  return BfGetNvl(ident);
}

void XSUNDF(std::string_view ident) {
  const DialogBuffer buffer;
  BfDelVal(ident);
  (void)reported(BfPutInt(undefinedMark(ident), 0));
}

void showText(std::string_view ident, std::string_view text) {
  if (CsIsBlank(text))
    XSUNDF(ident);
  else
    XSPTXT(ident, text);
}

void showTexts(std::string_view ident, const std::vector<std::string>& texts) {
  if (texts.empty())
    XSUNDF(ident);
  else
    XSPTVC(ident, texts);
}

void showNumbers(std::string_view ident, const std::vector<double>& numbers) {
  if (numbers.empty())
    XSUNDF(ident);
  else
    XSPDVC(ident, numbers);
}

void XSPVAL(std::string_view ident, int state) {
  const DialogBuffer buffer;
  (void)reported(BfPutInt(validationKey(ident), state));
}

int XSGVAL(std::string_view ident) {
  int state;
  if (XSGINT(validationKey(ident), state)) return state;
  return QuAiExists(ident) ? -1 : 0;
}

void XSSETF(std::string_view flag) { leaveRequest(raiseFlag, flag); }
void XSCLRF(std::string_view flag) { leaveRequest(clearFlag, flag); }
void XSSETS(std::string_view state) { leaveRequest(setState, state); }
void XSCLRS(std::string_view state) { leaveRequest(clearState, state); }

void XSNTRY(int steps) { XSPINT(stepsBack, steps); }

bool XSTEST(Inquiry question, std::string_view text) {
  const auto endsWith = [&](std::string_view suffix) {
    text = trimEnd(text);
    return text.size() >= suffix.size() &&
           CsEqualNc(text.substr(text.size() - suffix.size()), suffix);
  };
  const auto hasType = [&](std::string_view type) {
    const DialogBuffer buffer;
    return BfGetType(text) == type;
  };
  switch (question) {
    case Inquiry::Acc:
      return endsWith("Acc");
    case Inquiry::Upd:
      return endsWith("Upd");
    case Inquiry::Fil:
      return endsWith("Fil");
    case Inquiry::Pck:
      return endsWith("Pck");
    case Inquiry::Flag:
      return holdsName("CurAppFlag", text);
    case Inquiry::AppState:
      return holdsName("CurAppState", text);
    case Inquiry::Ident:
      return QuAiExists(text);
    case Inquiry::Txt:
      return hasType("TXT");
    case Inquiry::Int:
      return hasType("INT");
    case Inquiry::Rea:
      return hasType("REA");
    case Inquiry::Dbl:
      return hasType("DBL");
    case Inquiry::Tvc:
      return hasType("TVC");
    case Inquiry::Ivc:
      return hasType("IVC");
    case Inquiry::Rvc:
      return hasType("RVC");
    case Inquiry::Dvc:
      return hasType("DVC");
  }
  return false;
}

void XSCLRB() {
  const DialogBuffer buffer;
  BfClrBuf();
}

SeparateDialogValues::SeparateDialogValues() {
  store = &separateStore;
  XSCLRB();
}
SeparateDialogValues::~SeparateDialogValues() { store = &dialogStore; }

void XSSPSW(int level) { reports = level; }
int XSGPSW() { return reports; }

void QuAiDelete(std::string_view ident) {
  const DialogBuffer buffer;
  BfDelVal(ident);
  BfDelVal(undefinedMark(ident));
}

int takeStepsBack() {
  int steps = 0;
  (void)XSGINT(stepsBack, steps);
  QuAiDelete(stepsBack);
  return steps;
}

bool QuAiExists(std::string_view ident) {
  const DialogBuffer buffer;
  return BfFindKey(ident) || BfFindKey(undefinedMark(ident));
}

void dumpDialogValues() {
  const DialogBuffer buffer;
  (void)reported(BfBufWrite());
}

}  // namespace korvelt
