#include "base/paths.h"

#include <gtest/gtest.h>

using namespace korvelt;

TEST(Paths, HaveThreePieces) {
  struct {
    const char* path;
    int extension;
    std::optional<std::string> folder, name;
  } const cases[] = {
      {"C:\\dir\\model.mod.bak", 12, "C:\\dir\\", "model"},
      {"/dir.x/model", -1, "/dir.x/", "model"},
      {"/dir/.hidden", 5, "/dir/", std::nullopt},
      {"model", -1, std::nullopt, "model"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(UtExtPos(c.path), c.extension) << c.path;
    EXPECT_EQ(UtDirPart(c.path), c.folder) << c.path;
    EXPECT_EQ(UtBaseName(c.path), c.name) << c.path;
  }
}
