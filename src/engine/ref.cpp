/*
 * Gives each Referable a slot, through which a Ref finds it or learns that it is gone. Slots go
 * round: a destroyed object's slot returns to the free list and serves a later one.
 */
#include "engine/ref.h"

#include <cxxabi.h>

namespace engine {

// Slots are never freed, so a reference may outlive everything, the static ones at the end of the program included.
static std::vector<RefSlot *> &FreeSlots() {
    static auto &free = *new std::vector<RefSlot *>;
    return free;
}

Referable::Referable() {
    std::vector<RefSlot *> &free = FreeSlots();
    if (free.empty()) {
        constexpr int count = 256;
        auto *block = new RefSlot[count];
        // Pushed backwards, so that the block's first slot is handed out first.
        for (int i = count; i-- > 0;)
            free.push_back(block + i);
    }
    slot = free.back();
    free.pop_back();
    slot->target = this;
}

Referable::~Referable() {
    slot->target = nullptr;
    // A Ref taken at generation 4 no longer matches 5, so it stays none when another object gets
    // the slot.
    slot->generation++;
    FreeSlots().push_back(slot);
}

std::string TypeName(const std::type_info &type) {
    int status = 0;
    // The demangled name comes from malloc, hence std::free.
    std::unique_ptr<char, void (*)(void *)> plain(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    std::string name = status == 0 ? plain.get() : type.name();
    for (std::string_view space : {"game::", "engine::"}) {
        if (name.starts_with(space)) name.erase(0, space.size());
    }
    return name;
}

void ThrowNone(const std::type_info &type) { throw std::runtime_error("used a " + TypeName(type) + " that is none"); }

}
