#pragma once

#include "engine/ref.h"

#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

/// Logs the exception that is being handled, with the name of whoever it came from.
void ReportException(Referable *source);

/// A list of handlers, run at once and in the order of subscription. A handler may add, remove or clear while it runs.
/// A handler is known by its owner and method: the same one may be added twice, removing takes one entry away.
/// Handlers whose owner is gone drop out.
template <class... Args> class Event {
public:
    template <class T, class Owner> void Add(T *owner, void (Owner::*method)(Args...)) {
        Insert({Ref<Referable>(static_cast<Referable *>(owner)), KeyOf(method),
            [owner, method](Args... args) { (owner->*method)(args...); }});
    }
    template <class T, class Owner> void Remove(T *owner, void (Owner::*method)(Args...)) {
        if (!handlers) return;
        for (std::size_t i = 0; i < handlers->size(); ++i) {
            if (!((*handlers)[i].owner == Ref<Referable>(static_cast<Referable *>(owner)) &&
                    (*handlers)[i].key == KeyOf(method)))
                continue;
            auto changed = std::make_shared<List>(*handlers);
            changed->erase(changed->begin() + static_cast<std::ptrdiff_t>(i));
            handlers = std::move(changed);
            return;
        }
    }
    /// A lambda lives as long as its owner.
    template <class T, class Call>
    requires std::is_invocable_v<Call &, Args...>
    void Add(T *owner, Call call) { Insert({Ref<Referable>(static_cast<Referable *>(owner)), {}, std::move(call)}); }
    /// Takes away everything this owner has added.
    template <class T> void RemoveAll(T *owner) {
        if (!handlers) return;
        auto changed = std::make_shared<List>(*handlers);
        std::erase_if(*changed,
            [&](const Handler &handler) { return handler.owner == Ref<Referable>(static_cast<Referable *>(owner)); });
        handlers = std::move(changed);
    }

    void Clear() { handlers = nullptr; }
    bool Empty() const { return Count() == 0; }
    int Count() const {
        int count = 0;
        if (handlers)
            for (const Handler &handler : *handlers)
                count += handler.owner ? 1 : 0;
        return count;
    }

    void operator()(Args... args) const {
        const std::shared_ptr<const List> snapshot = handlers;
        if (!snapshot) return;
        for (const Handler &handler : *snapshot) {
            if (!handler.owner) continue;
            try {
                handler.call(args...);
            } catch (...) {
                ReportException(handler.owner.Target());
            }
        }
    }

private:
    using Key = std::array<unsigned char, 16>;
    struct Handler {
        Ref<Referable> owner;
        Key key;
        std::function<void(Args...)> call;
    };
    using List = std::vector<Handler>;

    template <class Method> static Key KeyOf(Method method) {
        static_assert(sizeof(method) <= sizeof(Key));
        Key key{};
        std::memcpy(key.data(), &method, sizeof(method));
        return key;
    }
    void Insert(Handler handler) {
        auto changed = std::make_shared<List>();
        if (handlers)
            for (const Handler &old : *handlers)
                if (old.owner) changed->push_back(old);
        changed->push_back(std::move(handler));
        handlers = std::move(changed);
    }

    std::shared_ptr<const List> handlers;
};

}
