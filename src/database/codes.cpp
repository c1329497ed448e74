#include <utility>

#include "base/text.h"
#include "database/tables.h"

namespace korvelt {

namespace {

constexpr std::pair<std::string_view, int> codes[] = {
    {"JNONE", -2},  {"JNOADR", -1}, {"JPUT", 1},    {"JGET", 2},    {"JINS", 3},
    {"JREM", 4},    {"JAPP", 6},    {"JIARR", 1},   {"JRARR", 2},   {"JDARR", 3},
    {"JALLNX", 11}, {"JALLPV", 12}, {"JINIT", 21},  {"JAPPL", 22},  {"JSTOFF", 31},
    {"JSTON", 32},  {"JSTONL", 33}, {"JSTONR", 34}, {"JFORWD", 35}, {"JREVER", 36},
    {"JPF", 41},    {"JPRT", 42},   {"JPRDT", 43},  {"JPDT", 44},   {"JPT", 45},
    {"JCOMON", 51}, {"JPARAM", 52}, {"JNEW", 53},   {"JOLD", 54},   {"JNEWRW", 55},
    {"JOLDRW", 56}, {"JOLDR", 57},  {"JSCR", 58},   {"JICHCK", 61}, {"JIEUNI", 62},
    {"JIDUNI", 63}, {"JFALMD", 64}, {"JFIOMD", 65}, {"JFSWMD", 66}, {"JFIODP", 67},
    {"JFSWDP", 68}, {"JIVAR", 101}, {"JIARF", 102}, {"JIARV", 103}, {"JIARD", 104},
    {"JIKEY", 105}, {"JIAKY", 106}, {"JIAK2", 107}, {"JAVAR", 108}, {"JAARF", 109},
    {"JAARV", 110}, {"JAARD", 111}, {"JAKEY", 112}, {"JAAKY", 113}, {"JAAK2", 114},
    {"JRVAR", 115}, {"JRARF", 116}, {"JRARV", 117}, {"JRARD", 118}, {"JDVAR", 119},
    {"JDARF", 120}, {"JDARV", 121}, {"JDARD", 122}, {"JCVAF", 123}, {"JCVAV", 124},
    {"JCAFF", 125}, {"JCAVF", 126}, {"JCKEY", 127}, {"JCARD", 128}, {"JMXINT", 2147483647},
};

}  // namespace

int DSCODE(std::string_view name) {
  name = trimEnd(name);
  for (const auto& [code, number] : codes)
    if (code == name) return number;
  return 0;
}

}  // namespace korvelt
