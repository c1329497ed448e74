// Version banners: every module of the program files one at the start, the program itself first.
#pragma once

#include <string_view>

namespace korvelt {

struct Banner {
  std::string_view program;
  std::string_view title;
  std::string_view version;  // "2.5-02"
  std::string_view update;
  std::string_view remark;
  std::string_view date;  // " 6-OCT-2010"
};

// Files a banner under the next number, from 0.
void REGVRS(const Banner& banner);

// The banner with this number; number 0 is the program's own. All texts empty when there is none.
Banner GETBAN(int number);

inline constexpr Banner messageBanner{
    "MESSAG", "Message and simple error handling", "6.1-07", "", "", " 6-OCT-2010"};
inline constexpr Banner textBanner{"TXTLIB",     "Text handling routines", "2.5-02", "", "",
                                   " 6-OCT-2010"};
inline constexpr Banner callBanner{"BEXUNA", "", "1.3-04", "", "", " 6-OCT-2010"};
inline constexpr Banner utilityBanner{"AUXLIB", "Utility module", "8.2-02", "", "", " 6-OCT-2010"};
inline constexpr Banner valueBufferBanner{"DATABUF", "", "1.1-05", "", "", " 6-OCT-2010"};
inline constexpr Banner processLinkBanner{
    "HALVINOR", "Process communication Module", "2.1-04", "", "", " 6-OCT-2010"};
inline constexpr Banner pageWriterBanner{
    "TUVESK", "TALVO low-level print module", "5.3-04", "", "", " 6-OCT-2010"};
inline constexpr Banner printTableBanner{
    "TUVERO", "TALVO Extended Print Module", "5.5-05", "", "", " 6-OCT-2010"};

}  // namespace korvelt
