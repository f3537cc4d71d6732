#pragma once

#include <array>
#include <mutex>

namespace content {

/// Things that are made once for each number, by whoever asks first, in any thread.
template <class T, std::size_t Count> class OnceEach {
public:
    template <class Make> const T &Get(int number, const Make &make) {
        const auto i = static_cast<std::size_t>(number);
        std::call_once(asked.at(i), [&] { made[i] = make(number); });
        return made[i];
    }

private:
    std::array<std::once_flag, Count> asked;
    std::array<T, Count> made;
};

}
