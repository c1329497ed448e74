#include <optional>

#include "base/message_buffer.h"
#include "base/messages.h"
#include "base/number_fields.h"
#include "base/text.h"

namespace korvelt {
namespace {

struct Field {
  std::string* line;
  std::size_t column;
  std::size_t width;
  int decimals;
  char kind;  // I, F, E or G
};

bool isKind(char c) { return c == '.' || c == 'F' || c == 'E' || c == 'G'; }

// The next run of "$" from the scan position on, with the letter or point that it holds.
std::optional<Field> nextField() {
  MessageBuffer& buffer = messageBuffer();
  for (; buffer.scanLine < buffer.lines().size(); ++buffer.scanLine, buffer.scanColumn = 0) {
    std::string& line = buffer.lines()[buffer.scanLine];
    const auto at = [&](std::size_t column) { return column < line.size() ? line[column] : ' '; };
    for (std::size_t start = buffer.scanColumn; start < line.size(); ++start) {
      if (line[start] != '$' && !(isKind(line[start]) && at(start + 1) == '$')) continue;
      std::size_t end = start;
      while (at(end) == '$') ++end;
      Field field{&line, start, end - start, 0, 'I'};
      if (isKind(at(end))) {
        field.kind = at(end) == '.' ? 'F' : at(end);
        const std::size_t point = end++;
        while (at(end) == '$') ++end;
        field.width = end - start;
        field.decimals = static_cast<int>(end - point - 1);
        if (isKind(at(end))) MSGILL("FINDLC", "$$ FIELD MAY NOT END WITH . E F G", 0);
      }
      buffer.scanColumn = end;
      return field;
    }
  }
  reportMisuse("FINDLC", "$$ FIELD NOT FOUND, J=",
               static_cast<long long>(buffer.scanLine * MessageBuffer::lineLength));
  return std::nullopt;
}

void write(const Field& field, const std::string& text) {
  field.line->replace(field.column, field.width, text);
}

void writeReal(const Field& field, double value) {
  const int width = static_cast<int>(field.width);
  switch (field.kind) {
    case 'F':
      return write(field, fixedField(value, width, field.decimals));
    case 'E':
      return write(field, exponentField(value, width, field.decimals));
    case 'G':
      return write(field, generalField(value, width, field.decimals));
    default:  // a field for integers
      return write(field, std::string(field.width, '*'));
  }
}

}  // namespace

void startTemplate(std::string_view text) {
  MessageBuffer& buffer = messageBuffer();
  buffer.scanLine = buffer.lines().size();
  buffer.scanColumn = 0;
  MSGPUT(text);
}

void MSGFTX(std::string_view text) {
  const std::optional<Field> field = nextField();
  if (!field) return MSGTXT(1, text);
  text = trimEnd(text);
  const int width = static_cast<int>(field->width);
  write(*field, text.size() > field->width ? std::string(width, '*') : padded(text, width));
}

void MSGFIN(long long value) {
  const std::optional<Field> field = nextField();
  if (!field) return MSGINT(1, value);
  write(*field, integerField(value, static_cast<int>(field->width)));
}

void MSGFDB(double value) {
  const std::optional<Field> field = nextField();
  if (!field) return MSGDBL(1, value);
  writeReal(*field, value);
}

void MSGFRE(float value) {
  const std::optional<Field> field = nextField();
  if (!field) return MSGREA(1, value);
  writeReal(*field, value);
}

}  // namespace korvelt
