#include "ui/description/description.h"

#include "base/options.h"
#include "ui/activation/named_lists.h"
#include "ui/activation/run.h"
#include "ui/description/parser.h"
#include "ui/description/references.h"
#include "ui/dialogs/message_output.h"

namespace korvelt {
namespace {

// The tree of an opened description; nothing after an error.
std::unique_ptr<Root> read(DescriptionSource& source, std::string& error, std::string& missing) {
  auto root = std::make_unique<Root>();
  root->mainWindow = &root->append(std::make_unique<Item>(ItemType::MainWindow));
  ListSetRoot(*root);

  DescriptionParser parser(source, *root);
  try {
    missing = parser.QuDescParse();
    if (!root->menuBar) throw DescriptionError{"The description has no MenuBar"};
  } catch (const DescriptionError& failure) {
    error = parser.caseNote() + failure.text + "\n" + source.place();
    return nullptr;
  }
  return root;
}

}  // namespace

std::unique_ptr<Root> readDescription(std::string_view text, std::string& error) {
  DescriptionSource source;
  std::string missing;
  source.openText(text);
  return read(source, error, missing);
}

std::unique_ptr<Root> QuDescLoad(std::string_view builtIn) {
  DescriptionSource source;
  std::string path;
  const bool isGiven = UTOPTT("MENUFILE", path);
  const bool isOpen = isGiven && source.open(path);
  if (!isOpen) source.openText(builtIn);
  if (isGiven && !isOpen) {
    QuMsgEmit(MessageKind::Warning, "Cannot open menu file: " + path + "\n");
    noteRefusedCommand();
  }

  std::string error;
  std::string missing;
  std::unique_ptr<Root> root = read(source, error, missing);
  if (!root) QuMsgEmit(MessageKind::Error, "Error in menu file\n" + error);
  QuMsgEmit(MessageKind::Warning, missing);
  return root;
}

}  // namespace korvelt
