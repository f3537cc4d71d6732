#pragma once

#include "core/game.h"
#include "engine/ui.h"

namespace game {

/// The rows of a list that is filled anew, each below the one before. They are copied from one template, which hangs
/// from the upper edge of the list's content, and used again.
///
/// A row in use stays on, so a finger that presses it is not lost when the list is filled: a row whose keys act on
/// somebody must let go when it shows somebody else.
template <class T> class Rows {
public:
    void Begin(const Template &row, UiRect &content) {
        from = row;
        list = content;
        used = 0;
        height = 0;
        last = nullptr;
    }
    /// The next row, to be filled: its height may still change.
    T &Next() {
        if (used == rows.size()) rows.emplace_back(from.Copy(&list->Object()).template Need<T>());
        T &row = *rows[used++];
        Place(row.Object().template Need<UiRect>());
        row.Object().SetActive(true);
        return row;
    }
    /// Something else between the rows, as a heading.
    void Place(UiRect &next) {
        Settle();
        last = next;
    }
    void End() {
        Settle();
        for (std::size_t i = used; i < rows.size(); ++i)
            rows[i]->Object().SetActive(false);
        list->SetHeight(height);
    }

    std::size_t Count() const { return used; }
    T &operator[](std::size_t number) const { return *rows.at(number); }

private:
    void Settle() {
        if (!last) return;
        const float own = last->Size().y;
        last->SetAnchoredPosition({last->AnchoredPosition().x, -height - own * (1 - last->Pivot().y)});
        height += own;
        last = nullptr;
    }

    Template from;
    Ref<UiRect> list, last; // the last one still waits for its place
    std::vector<Ref<T>> rows;
    std::size_t used = 0;
    float height = 0; // of what is placed
};

}
