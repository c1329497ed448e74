#include "ui/fields/startup_dialog.h"

#include <filesystem>

#include "base/options.h"
#include "base/text.h"
#include "ui/activation/run.h"
#include "ui/fields/final_buttons.h"
#include "ui/fields/item_factory.h"

namespace korvelt {
namespace {

// What the two kinds of start-up dialogs call things.
struct Words {
  std::string_view file;       // in prompts: "Database File Prefix"
  std::string_view modelFile;  // in the title of the file browser
  std::string_view described;  // in its list of file types
  std::string_view extension;
};
constexpr Words databaseWords{"Database", " Model file", "Database files (*", ".mod"};
constexpr Words journalWords{"Journal", " Journal file", "Journal files (*", ".jnl"};

std::optional<std::string> option(std::string_view name) {
  std::string value;
  if (!UTOPTT(name, value)) return std::nullopt;
  return value;
}

class StartupItem : public Item {
 public:
  StartupItem(ItemType kind, const std::string& application);

  // The attributes of the declaration belong to the dialog and its OK button.
  bool setAttribute(Attribute attribute, const AttributeValue& given) override {
    switch (attribute) {
      case Attribute::ActTxt:
      case Attribute::CbkUpd:
        return dialog_->setAttribute(attribute, given);
      case Attribute::CbkAcc:
        return ok_->setAttribute(attribute, given);
      case Attribute::UpperCase:
        if (!Item::setAttribute(attribute, given)) return false;
        offerFileType();
        return true;
      default:
        return false;
    }
  }

  std::string baseName() const {
    const std::string prefix = prefix_->value().value_or("");
    return (CsIsBlank(prefix) ? "" : prefix) + std::string(CsTrim(name_->value().value_or("")));
  }

  void setStatus(std::string_view text) { (void)status_->setValue(text); }
  std::string status() const { return status_->value().value_or("New"); }

  std::string extension(std::string_view lowerCase) const {
    return upperCase ? CsUpper(lowerCase) : std::string(lowerCase);
  }

 private:
  Item& addFileName(std::string_view title, std::string_view valueKey, std::string_view standard,
                    float row);
  Item& addStatus();
  void offerFileType();

  const Words& words_;
  Item* dialog_;
  Item* prefix_;
  Item* name_;
  Item* status_;
  Item* ok_;
};

StartupItem::StartupItem(ItemType kind, const std::string& application)
    : Item(kind), words_(kind == ItemType::TalvoDbs ? databaseWords : journalWords) {
  dialog_ = &QuMenuItemNew(*this, ItemType::DialogBox);
  dialog_->label = {"JnlDbs"};

  Item& text = QuMenuItemNew(*dialog_, ItemType::Label);
  text.label = {"Please specify the " + std::string(words_.file) + " File"};
  text.labelPosition = Position{1, 1};

  prefix_ = &addFileName("Prefix", "Prefix", " ", 3);
  name_ = &addFileName("Name", "Model", application, 4.5);
  name_->ident.push_back("Prefix");  // gets the folder when a file is chosen by browsing
  name_->select = true;
  name_->topLabel = application + std::string(words_.modelFile);
  offerFileType();

  status_ = &addStatus();

  Item& buttons = QuMenuItemNew(*dialog_, ItemType::FinalButtons);
  buttons.noLog = true;
  buttons.labelPosition = Position{1, 9.5};
  (void)addFinalButtons(buttons, {"OK", "Cancel"});
  ok_ = buttons.firstChild();
}

// An option of the same name gives the default.
Item& StartupItem::addFileName(std::string_view title, std::string_view valueKey,
                               std::string_view standard, float row) {
  Item& field = QuMenuItemNew(*dialog_, ItemType::InputField, ValueType::Filename);
  field.label = {std::string(title)};
  field.prompt = {std::string(words_.file) + " File " + std::string(title)};
  field.ident = {std::string(valueKey)};
  field.appDef = true;
  field.length = 132;
  field.labelPosition = Position{1, row};
  field.inputPosition = Position{10, row};
  field.defaultTexts = {option(title).value_or(std::string(standard))};
  (void)field.setValue(field.defaultTexts.front());
  return field;
}

Item& StartupItem::addStatus() {
  Item& status = QuMenuItemNew(*dialog_, ItemType::RadioBox);
  status.label = status.ident = {"Status"};
  status.prompt = {std::string(words_.file) + " File Status"};
  status.appDef = status.noLog = true;
  status.labelPosition = Position{1, 6.5};
  status.inputPosition = Position{10, 6.5};
  status.defaultTexts = {"Old"};
  for (const char* each : {"New", "Old"})
    QuMenuItemNew(status, ItemType::RadioButton).label = {each};

  std::string given = option("STATUS").value_or("Old");
  if (CsEqualNc(given, "UNKNOWN")) {
    const auto isThere = [file = baseName()](const std::string& extension) {
      std::error_code unreadable;  // opening the file tells why
      return std::filesystem::exists(file + extension, unreadable);
    };
    const std::string extension(words_.extension);
    given = isThere(extension) || isThere(CsUpper(extension)) ? "Old" : "New";
  }
  (void)status.setValue(given);
  return status;
}

void StartupItem::offerFileType() {
  const std::string ending = extension(words_.extension);
  name_->filePatterns = {"*" + ending, std::string(words_.described) + ending + ")"};
}

const StartupItem* startupItem(const Root& root) {
  return static_cast<const StartupItem*>(root.startup);
}

}  // namespace

Item& QuJnlDbsNew(Root& root, ItemType type) {
  root.startup = &root.append(std::make_unique<StartupItem>(type, root.application));
  return *root.startup;
}

std::string QuJnlDbsFilename(const Root& root) {
  return root.startup ? startupItem(root)->baseName() : root.application;
}

std::string QuJnlDbsStatus(const Root& root) {
  return root.startup ? startupItem(root)->status() : "New";
}

void QuJnlDbsSetStatus(std::string_view status) {
  if (Item* startup = rootItem().startup) static_cast<StartupItem*>(startup)->setStatus(status);
}

std::string QuJnlExt(const Root& root) {
  return root.startup ? startupItem(root)->extension(".jnl") : ".jnl";
}

}  // namespace korvelt
