// For tests: a screen that keeps the picture it shows, and a user who points at places of it.
#pragma once

#include <algorithm>
#include <vector>

#include "base/hooks.h"

namespace korvelt {

// Every test has a process of its own, so nothing is put back.
class ShownPicture : public Canvas {
 public:
  ShownPicture() {
    hooks().canvas = [this] { return this; };
  }
  void show(const Picture& shown) override { picture = shown; }
  double metres() override { return 0.2; }
  std::optional<PagePoint> locate(const std::optional<RubberBand>&) override { return lastClick(); }
  std::optional<PagePoint> lastClick() override { return click; }

  std::vector<std::string> texts() const {
    std::vector<std::string> all;
    for (const PageText& text : picture.texts) all.push_back(text.characters);
    return all;
  }
  const PageText* find(std::string_view characters) const {
    const auto text = std::ranges::find(picture.texts, characters, &PageText::characters);
    return text == picture.texts.end() ? nullptr : &*text;
  }

  // The points of the shapes of one kind and colour.
  std::vector<std::vector<PagePoint>> shapes(Picture::Kind kind, Rgb colour) const {
    std::vector<std::vector<PagePoint>> all;
    for (const Picture::Shape& shape : picture.shapes) {
      if (shape.kind != kind || shape.colour != colour) continue;
      const auto first = picture.points.begin() + shape.first;
      all.emplace_back(first, first + shape.count);
    }
    return all;
  }

  Picture picture;
  std::optional<PagePoint> click;
};

}  // namespace korvelt
