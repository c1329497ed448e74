#include "base/partner_channel.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <ctime>

#include "base/number_fields.h"

namespace korvelt {
namespace {

static_assert(std::endian::native == std::endian::little);

constexpr int textCode = 109;
constexpr std::size_t longestKey = 31;

struct PackedHeader {
  std::int32_t code;
  std::int32_t number;
  char text[longestKey + 1];
};
static_assert(sizeof(PackedHeader) == 40);

template <typename T>
std::span<char> bytesOf(std::span<T> values) {
  return {reinterpret_cast<char*>(values.data()), values.size_bytes()};
}
template <typename T>
std::span<const char> bytesOf(std::span<const T> values) {
  return {reinterpret_cast<const char*>(values.data()), values.size_bytes()};
}

std::string describe(const PartnerHeader& header) {
  return integerField(header.code, 8) + " with " + integerField(header.number, 8) + " values and " +
         (header.text.empty() ? "no key" : "key \"" + header.text + '"');
}

template <typename T>
std::string describeData(std::size_t count) {
  const char letter = std::is_same_v<T, char>    ? 'b'
                      : std::is_same_v<T, int>   ? 'i'
                      : std::is_same_v<T, float> ? 'r'
                                                 : 'd';
  return integerField(static_cast<long long>(count), 8) + " values of type " + letter;
}

constexpr std::string_view sending = "Sending:  ";
constexpr std::string_view received = "Received: ";

}  // namespace

void PartnerChannel::note(std::string_view direction, const std::string& what) {
  trace_ << integerField(std::time(nullptr), 10) << ' ' << direction << what << std::endl;
}

bool PartnerChannel::write(const PartnerHeader& header) {
  PackedHeader packed = {header.code, header.number, {}};
  header.text.copy(packed.text, longestKey);
  note(sending, describe(header));
  return transport_.send(connection_, bytesOf(std::span<const PackedHeader>(&packed, 1))) ==
         sizeof packed;
}

bool PartnerChannel::read(PartnerHeader& header) {
  PackedHeader packed = {};
  const bool whole =
      transport_.receive(connection_, bytesOf(std::span(&packed, 1))) == sizeof packed;
  packed.text[longestKey] = '\0';
  header = {packed.code, packed.number, packed.text};
  note(received, describe(header));
  return whole;
}

bool PartnerChannel::isAnswered(std::size_t count) {
  PartnerHeader header;
  return read(header) && header.code == 0 && header.number == static_cast<int>(count);
}

bool PartnerChannel::answer(bool complete, std::size_t count) {
  return write({complete ? 0 : 1, static_cast<int>(count), ""}) && complete;
}

bool PartnerChannel::sendHeader(int code, int number, std::string_view text) {
  return write({code, number, std::string(text.substr(0, longestKey))}) && isAnswered(0);
}

std::optional<PartnerHeader> PartnerChannel::receiveHeader() {
  PartnerHeader header;
  const bool whole = read(header);
  if (!answer(whole, 0)) return std::nullopt;
  return header;
}

template <typename T>
bool PartnerChannel::sendValues(std::span<const T> values) {
  note(sending, describeData<T>(values.size()));
  return transport_.send(connection_, bytesOf(values)) == values.size_bytes() &&
         isAnswered(values.size());
}

template <typename T>
bool PartnerChannel::receiveValues(int count, std::vector<T>& values) {
  // Piece by piece: the memory grows with what really comes, whatever the header says.
  const std::size_t wanted = count;
  std::size_t got = 0;
  while (got < wanted) {
    const std::size_t piece = std::min<std::size_t>(wanted - got, 1 << 16);
    values.resize(got + piece);
    const std::size_t came =
        transport_.receive(connection_, bytesOf(std::span(values).subspan(got))) / sizeof(T);
    got += came;
    if (came < piece) break;
  }
  note(received, describeData<T>(got));
  return answer(got == wanted, got);
}

bool PartnerChannel::receiveText(std::string& text) {
  const std::optional<PartnerHeader> header = receiveHeader();
  if (!header || header->code != textCode) return false;
  text.clear();
  if (header->number <= 0) return true;
  std::vector<char> characters;
  if (!receiveValues(header->number, characters)) return false;
  text.assign(characters.begin(), std::find(characters.begin(), characters.end(), '\0'));
  return true;
}

bool PartnerChannel::sendEntry(const BufferEntry& entry) {
  const int count = entry.count();
  if (count == 0) return true;
  if (!sendHeader(100 + entry.typeCode(), count, entry.key)) return false;
  const auto sendText = [this](const std::string& text) {
    const std::span<const char> characters(text.c_str(), text.size() + 1);
    return sendHeader(textCode, static_cast<int>(characters.size())) && sendValues(characters);
  };
  return std::visit(
      [&]<typename Held>(const Held& held) {
        if constexpr (std::is_same_v<Held, std::string>) {
          return sendText(held);
        } else if constexpr (std::is_same_v<Held, std::vector<std::string>>) {
          return std::all_of(held.begin(), held.end(), sendText);
        } else if constexpr (std::is_arithmetic_v<Held>) {
          return sendValues(std::span<const Held>(&held, 1));
        } else {
          return sendValues(std::span(held));
        }
      },
      entry.value);
}

bool PartnerChannel::receiveEntry(const PartnerHeader& header) {
  if (header.number < 1) return true;
  const bool isVector = header.typeCode() % 2 == 0;
  // A value that does not fit the buffer has come all the same; the buffer reports it.
  const auto receiveNumbers = [&](auto values, auto putSingle, auto putVector) {
    if (!receiveValues(header.number, values)) return false;
    (void)(isVector ? putVector(header.text, values) : putSingle(header.text, values[0]));
    return true;
  };
  switch (header.typeCode()) {
    case 1:
    case 2:
      return receiveNumbers(std::vector<int>(), BfPutInt, BfPutIvc);
    case 3:
    case 4:
      return receiveNumbers(std::vector<float>(), BfPutRea, BfPutRvc);
    case 5:
    case 6:
      return receiveNumbers(std::vector<double>(), BfPutDbl, BfPutDvc);
    default:
      break;
  }
  std::vector<std::string> texts;
  for (int i = 0; i < header.number; ++i)
    if (!receiveText(texts.emplace_back())) return false;
  (void)(isVector ? BfPutTvc(header.text, texts) : BfPutTxt(header.text, texts[0]));
  return true;
}

}  // namespace korvelt
