// For tests: looks after each typed line whether the model, the lists of the dialogs and the
// journal still tell the same.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "database/directories.h"
#include "database/schema.h"
#include "database/searches.h"
#include "support/temporary_folder.h"
#include "ui/activation/named_lists.h"
#include "ui/activation/run.h"
#include "ui/items/command_stack.h"

namespace korvelt {

class WatchedModel {
 public:
  explicit WatchedModel(std::string journal) : journal_(std::move(journal)) { remember(); }

  // What is wrong after a line was carried out; empty when all is well.
  std::string check(std::string_view line) {
    command_ += ' ' + std::string(line);
    const uint64_t before = records_;
    const int commands = commands_;
    remember();
    std::string fault = staleLists();
    if (records_ != before && commands_ == commands && !mayLeaveAResult())
      fault += "The model has changed, and the journal lacks the command\n";
    if (commandStack().isBetweenCommands()) command_.clear();
    return fault;
  }

 private:
  // A failed or interrupted analysis takes the place of the last result.
  bool mayLeaveAResult() const { return command_.find("RUN") != command_.npos; }

  void remember() {
    records_ = digest();
    commands_ = 0;
    std::ifstream file(journal_);
    for (std::string line; std::getline(file, line);)
      commands_ += !line.empty() && !line.starts_with('%');
  }

  // A number that tells one state of all records from another.
  static uint64_t digest() {
    uint64_t sum = 1;
    for (const TableLayout& table : currentSchema().tables) {
      if (table.number == 0) continue;
      for (const int record : recordsOf(table.number)) {
        const int32_t* words = currentDirectory->words(record);
        for (int i = 0; i < currentDirectory->head(record).length; ++i)
          sum = (sum ^ static_cast<uint32_t>(words[i])) * 1099511628211u + 1;
      }
    }
    return sum;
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

  std::string journal_, command_;
  uint64_t records_ = 0;
  int commands_ = 0;
};

}  // namespace korvelt
