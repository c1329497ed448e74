// A reference to anything that can be called: a function, a lambda, an object. It costs no
// allocation, and it lives no longer than what it refers to: use it for arguments only.
#pragma once

#include <memory>
#include <type_traits>
#include <utility>

namespace korvelt {

template <typename Signature>
class FunctionRef;

template <typename Result, typename... Arguments>
class FunctionRef<Result(Arguments...)> {
 public:
  template <typename Callable>
  requires(!std::is_same_v<std::remove_cvref_t<Callable>, FunctionRef> &&
           std::is_invocable_r_v<Result, Callable&, Arguments...>)
      FunctionRef(Callable&& callable) {  // implicit, so that a lambda can be passed as it stands
    using Target = std::remove_reference_t<Callable>;
    if constexpr (std::is_function_v<Target>) {
      target_ = reinterpret_cast<void*>(&callable);
      call_ = [](void* target, Arguments... arguments) -> Result {
        return reinterpret_cast<Target*>(target)(std::forward<Arguments>(arguments)...);
      };
    } else {
      target_ = const_cast<void*>(static_cast<const void*>(std::addressof(callable)));
      call_ = [](void* target, Arguments... arguments) -> Result {
        return (*static_cast<Target*>(target))(std::forward<Arguments>(arguments)...);
      };
    }
  }

  Result operator()(Arguments... arguments) const {
    return call_(target_, std::forward<Arguments>(arguments)...);
  }

 private:
  void* target_;
  Result (*call_)(void*, Arguments...);
};

}  // namespace korvelt
