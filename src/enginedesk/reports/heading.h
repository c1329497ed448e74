// The box at the beginning of a report of a result: what was analysed and how.
#pragma once

#include <string>

#include "base/listing/report_table.h"
#include "engine/results/result_parts.h"

namespace korvelt {

struct HeadingSubject {
  enum class Of {
    Object,    // what was analysed
    System,    // in a nested analysis: the event at the global linearisation point
    Generated  // a generated distribution there
  } of = Of::Object;
  int generated = 0;      // which one, from 1
  std::string text = {};  // in place of the name of the object, such as that of a coordinate
};

void RPHDOT(ReportTable& table, const StoredResult& result, const HeadingSubject& subject = {});

// How a quantity of a parameter study is called in words: "Reliability index (FORM)" for
// "Beta-FORM"; and an importance factor.
enum class StudiedItem { Quantity, Importance };
std::string RPPSLB(const StoredResult& result, StudiedItem kind, std::string_view name);

}  // namespace korvelt
