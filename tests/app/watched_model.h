// For tests: looks after each typed line whether the model, its prints, the lists of the dialogs
// and the journal still tell the same.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "base/hooks.h"
#include "database/directories.h"
#include "database/schema.h"
#include "database/searches.h"
#include "model_contents.h"
#include "support/temporary_folder.h"
#include "ui/activation/named_lists.h"
#include "ui/activation/run.h"
#include "ui/items/command_stack.h"
#include "ui/line/loop.h"

namespace korvelt {

// Together they show all that a model holds.
inline constexpr std::string_view printsOfEverything[] = {
    "PRINT FATIGUE-POINT ( ONLY * )",
    "PRINT VARIABLE ( ONLY * )",
    "PRINT EVENT ( ONLY * )",
    "PRINT FUNCTION FORMULA ( ONLY * )",
    "PRINT CORRELATION ( ONLY * )",
    "PRINT STARTING-POINT VARIABLE ( ONLY * )",
    "PRINT PARAMETER-STUDY",
    "PRINT SERVICE-LIFE",
    "PRINT UNCERTAINTY VALUE ( ONLY * )",
    "PRINT INSPECTION ( ONLY * )",
    "PRINT SN-CURVE ( ONLY * )",
    "PRINT WAVE-STATISTICS ( ONLY * )",
    "PRINT TRANSFER-FUNCTION ( ONLY * ) ( ONLY * )",
    "PRINT RESULT ALL",
    "PRINT SN-ANALYSIS FAILURE-PROBABILITY W1",
    "PRINT CRACK-GROWTH-ANALYSIS FAILURE-PROBABILITY K1",
    "PRINT PLAN-INSPECTION NEXT POINTWISE",
};

class WatchedModel {
 public:
  explicit WatchedModel(std::string journal) : journal_(std::move(journal)) { remember(); }

  // Before each line: prints something, and once more when no command has been carried out since.
  std::string comparePrints() {
    if (commandStack().items().size() > 1 || isCommandUnderWay()) return {};
    std::string fault;
    if (!printed_.empty() && commands_ == commandsAtPrint_) {
      const std::string now = print();
      if (now != printed_) fault = "This was printed:\n" + printed_ + "and now this:\n" + now;
    }
    next_ = (next_ + 1) % std::size(printsOfEverything);
    printed_ = print();
    remember();
    commandsAtPrint_ = commands_;
    return fault;
  }

  // What is wrong after a line was carried out; empty when all is well.
  std::string check() {
    const uint64_t before = records_;
    const int commands = commands_;
    remember();
    std::string fault = staleLists();
    if (records_ != before && commands_ == commands)
      fault += "The model has changed, and the journal lacks the command\n";
    return fault;
  }

 private:
  // Each line once: where a page ends, headings are repeated.
  std::string print() const {
    Strings lines;
    auto showLine = std::exchange(hooks().showPrintLine, [&](std::string_view line) {
      if (std::ranges::find(lines, line) == lines.end()) lines.emplace_back(line);
    });
    QuLineInput(printsOfEverything[next_]);
    QuLineInput("..");
    hooks().showPrintLine = std::move(showLine);
    std::string text;
    for (const std::string& line : lines) text += line + '\n';
    return text;
  }

  void remember() {
    records_ = digestOfModel();
    commands_ = 0;
    std::ifstream file(journal_);
    for (std::string line; std::getline(file, line);)
      commands_ += !line.empty() && !line.starts_with('%');
  }

  // Lists that offer something else when they are made anew.
  static std::string staleLists() {
    std::vector<std::pair<std::string, Strings>> offered;
    for (const auto& item : rootItem().children())
      if (item->type == ItemType::DefineList)
        offered.emplace_back(item->key(), ListValues(item->key()));
    ListRefreshAll();
    std::string stale;
    for (const auto& [ident, values] : offered) {
      const Strings& now = ListValues(ident);
      if (now == values) continue;
      stale += "The list " + ident + " is out of date:";
      for (const std::string& value : values)
        if (std::ranges::count(now, value) == 0) stale += " -" + value;
      for (const std::string& value : now)
        if (std::ranges::count(values, value) == 0) stale += " +" + value;
      stale += '\n';
    }
    return stale;
  }

  std::string journal_;
  uint64_t records_ = 0;
  int commands_ = 0;  // in the journal
  std::string printed_;
  std::size_t next_ = 0;
  int commandsAtPrint_ = 0;
};

}  // namespace korvelt
