// Every opening of a model brings the records of library functions up to date with the program. A
// function that the library still has keeps its record, to which others refer, and its options.
#include <algorithm>
#include <set>

#include "base/messages.h"
#include "base/text.h"
#include "engine/functions/function_options.h"
#include "engine/functions/function_queries.h"

namespace korvelt {
namespace {

constexpr std::size_t mostFunctions = 820, mostOptions = 100;

// ---- What a library must fulfil. All faults are told, so that one start shows them all.

class LibraryCheck {
 public:
  void check(const SubLibrary& library, int number) {
    const std::string shown = library.name.empty() ? std::to_string(number) : library.name;
    const std::string where = "in sublibrary: " + shown;
    if (library.name.empty())
      fault({"ERROR in sublibrary number: " + shown, "The sublibrary has no name"});
    const std::size_t count = library.functions.size();
    if (count == 0) {
      fault({"ERROR " + where, "The number of functions in the sublibrary is not poitive"});
    } else if (count > mostFunctions) {
      fault({"ERROR " + where,
             "There are too many functions: " + std::to_string(count) + " in the sublibrary",
             "Only: " + std::to_string(mostFunctions) + " functions are allowed in a sublibrary"});
    } else {
      for (std::size_t i = 0; i < count; ++i) check(library.functions[i], i + 1, where);
    }
  }

  bool failed() const { return failed_; }

 private:
  void fault(std::initializer_list<std::string_view> lines) {
    say(Level::SevereError, lines);
    failed_ = true;
  }

  void check(const LibraryFunction& function, std::size_t number, const std::string& where) {
    const std::string shown = function.name.empty() ? std::to_string(number) : function.name;
    const std::string header = "ERROR in function: " + shown;
    if (function.name.empty()) fault({"Function number: " + shown + " " + where + " has no name"});

    const FunctionShape shape = function.describe({});
    checkOptions(shape.options, "Error in function " + function.name + ": ");
    checkNames(header, "coordinate", shape.coordinates > 1 ? shape.coordinates : 0,
               shape.coordinates, shape.coordinate);
    checkNames(header, "argument", shape.arguments, shape.arguments, shape.argument);
  }

  void checkNames(const std::string& header, const std::string& what, int named, int count,
                  const std::function<FunctionLabel(int)>& label) {
    if (count < 0) fault({header, "The number of " + what + "s of the function is negative"});
    for (int i = 1; i <= named; ++i) {
      if (label && !label(i).name.empty()) continue;
      std::string line = what + " number: " + std::to_string(i) + " of the function has no name";
      line[0] = upperCase(line[0]);
      fault({header, line});
    }
  }

  void checkOptions(const std::vector<FunctionOptionRule>& options, const std::string& begin) {
    if (options.size() > mostOptions) {
      fault({begin + "Number of function options is " + std::to_string(options.size()) +
             ". The valid range is [0,100]."});
    }
    for (std::size_t i = 0; i < std::min(options.size(), mostOptions); ++i) {
      const auto& [name, entries, standard] = options[i];
      const std::string number = std::to_string(i + 1);
      if (name.empty()) fault({begin + "Function option no. " + number + " has no name"});
      if (standard.kind != FunctionOption::Kind::Menu) continue;

      const std::string of = " of function option " + (name.empty() ? "no " + number : name);
      for (std::size_t entry = 0; entry < entries.size(); ++entry) {
        if (!entries[entry].empty()) continue;
        fault({begin + "Menu entry no, " + std::to_string(entry + 1) + of + " has no name."});
      }
      if (standard.integer < 1 || standard.integer > static_cast<int>(entries.size())) {
        fault({begin + "Default menu entry no, " + std::to_string(standard.integer) + of +
               " is outside bounds: [1," + std::to_string(entries.size()) + "]"});
      }
    }
  }

  bool failed_ = false;
};

// ---- Bringing the records up to date

// An object that the loading has to do with: those of the engineer have other numbers.
bool isOfLibrary(int number) { return number >= 1; }

struct Loading {
  std::set<int> updated;  // records
  bool isFull = false;    // the model has no room for a new one
};

Status refuseLibrary(Level level, const std::string& reason, const std::string& consequence) {
  say(level, {reason, consequence});
  return Status::Error;
}

Status createRecord(const Table& table, Loading& loading, int& record) {
  if (!loading.isFull && DERECN(table, record) == Status::Ok) return Status::Ok;
  loading.isFull = true;
  return Status::Failed;
}

// As the loading as a whole, each of these fails without room.
Status updateFunction(const LibraryFunction& function, int library, int number, Loading& loading) {
  const std::string consequence = "Cannot create function " + function.name;
  int record = PDFIRE(ModelObject::Function, function.name);
  if (record != noRecord &&
      (loading.updated.contains(record) || !isOfLibrary(get(record, functionRecord.subLibrary))))
    return refuseLibrary(Level::Warning,
                         "A function with name " + function.name + " already exists.", consequence);
  const bool isNew = record == noRecord;
  if (isNew) {
    if (createRecord(functionRecord, loading, record) != Status::Ok) return Status::Failed;
    put(record, functionRecord.self, record, functionRecord.options, noRecord,
        functionRecord.integral, noRecord, functionRecord.surface, noRecord, functionRecord.formula,
        noRecord);
  }
  loading.updated.insert(record);
  put(record, functionRecord.key, CsUpper(function.name), functionRecord.name, function.name,
      functionRecord.description, function.description, functionRecord.subLibrary, library,
      functionRecord.number, number);
  if (PDCRFO(record, record) != Status::Ok) {
    if (isNew) DERECD(record);
    return Status::Failed;
  }

  FunctionShape shape;
  if (describeFunction(record, shape) != Status::Ok) return Status::Error;
  put(record, functionRecord.arguments, shape.arguments, functionRecord.coordinates,
      shape.coordinates);
  return Status::Ok;
}

Status updateSubLibrary(const SubLibrary& library, int number, Loading& loading) {
  const std::string consequence = "Cannot create sublibrary " + library.name;
  int record = PDFIRE(ModelObject::SubLibrary, library.name);
  if (record != noRecord &&
      (loading.updated.contains(record) || !isOfLibrary(get(record, subLibraryRecord.number)))) {
    return refuseLibrary(Level::StrongWarning,
                         "A sublibrary with the name " + library.name + " already exists.",
                         consequence);
  }
  if (record == noRecord) {
    if (createRecord(subLibraryRecord, loading, record) != Status::Ok) return Status::Failed;
    // Those with many functions that few need are not offered until somebody selects them.
    const bool offered = library.name != "Distribution" && library.name != "MIRUSKVerify";
    put(record, subLibraryRecord.selected, offered ? 1 : 0);
  }
  loading.updated.insert(record);
  put(record, subLibraryRecord.key, CsUpper(library.name), subLibraryRecord.name, library.name,
      subLibraryRecord.description, library.description, subLibraryRecord.number, number);
  std::vector<std::string> names;
  for (const LibraryFunction& function : library.functions) names.push_back(function.name);
  std::ranges::sort(names);
  if (get(record, subLibraryRecord.functions) == names) return Status::Ok;
  return put(record, subLibraryRecord.functions, names);
}

void deleteWhatTheLibraryLost() {
  std::set<int> kept;
  for (int number = 1; number <= functionLibraries(); ++number) {
    const SubLibrary& library = *functionLibrary(number);
    kept.insert(PDFIRE(ModelObject::SubLibrary, library.name));
    for (const LibraryFunction& function : library.functions)
      kept.insert(PDFIRE(ModelObject::Function, function.name));
  }
  for (const int each : recordsOf(functionRecord)) {
    if (kept.contains(each) || !isOfLibrary(get(each, functionRecord.subLibrary))) continue;
    PDDEFO(each);
    DERECD(each);
  }
  for (const int each : recordsOf(subLibraryRecord))
    if (!kept.contains(each) && isOfLibrary(get(each, subLibraryRecord.number))) DERECD(each);
}

Status updateRecords() {
  deleteWhatTheLibraryLost();
  Loading loading;
  const auto isRefused = [&](Status status) {
    loading.isFull = loading.isFull || status == Status::Failed;
    return status == Status::Error;
  };
  for (int number = 1; number <= functionLibraries(); ++number) {
    const SubLibrary& library = *functionLibrary(number);
    for (std::size_t i = 0; i < library.functions.size(); ++i)
      if (isRefused(updateFunction(library.functions[i], number, i + 1, loading)))
        return Status::Error;
    if (isRefused(updateSubLibrary(library, number, loading))) return Status::Error;
  }
  bool anySelected = false;
  for (const int each : recordsOf(subLibraryRecord))
    anySelected = anySelected || get(each, subLibraryRecord.selected) == 1;
  if (!anySelected) PDSLSL({});
  return loading.isFull ? Status::Failed : Status::Ok;
}

}  // namespace

Status PILDFL() {
  LibraryCheck check;
  for (int number = 1; number <= functionLibraries(); ++number)
    check.check(*functionLibrary(number), number);
  const Status status = check.failed() ? Status::Error : updateRecords();
  if (status == Status::Error) {
    say(Level::Information, {"", " *********************************************",
                             " *                                           *",
                             " *    Please correct the function library    *",
                             " *                                           *",
                             " *********************************************"});
  }
  return status;
}

}  // namespace korvelt
