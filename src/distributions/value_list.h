// A short list of numbers, such as the parameters of a distribution: up to six stand in the object
// itself, so that making and copying one never allocates; longer lists use the heap.
#pragma once

#include <array>
#include <initializer_list>
#include <span>
#include <vector>

namespace korvelt {

class ValueList {
 public:
  ValueList() = default;
  ValueList(std::initializer_list<double> values)
      : ValueList(std::span<const double>(values.begin(), values.size())) {}
  explicit ValueList(std::span<const double> values) : size_(values.size()) {
    if (size_ <= few_.size())
      for (std::size_t i = 0; i < size_; ++i) few_[i] = values[i];
    else
      many_.assign(values.begin(), values.end());
  }

  std::size_t size() const { return size_; }
  const double* data() const { return size_ <= few_.size() ? few_.data() : many_.data(); }
  double operator[](std::size_t i) const { return std::span<const double>(*this)[i]; }
  operator std::span<const double>() const { return {data(), size_}; }

 private:
  std::size_t size_ = 0;
  std::array<double, 6> few_{};
  std::vector<double> many_;
};

}  // namespace korvelt
