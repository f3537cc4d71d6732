#pragma once

#include "core/game.h"
#include "engine/input.h"
#include "engine/ui.h"

#include <algorithm>

/// What the long lists of the online menu share. Their rows are equally high, lie by their number, and are used again.
namespace game::menu_rows {

constexpr std::size_t MostNew = 30, MostFilled = 120; // rows that are made in a frame, and those that are written

/// Brings the row that shows this one to its new number, or takes a free one. So whoever presses a row goes on pressing
/// the same game or friend while the list is filled anew, or nothing.
template <class Row>
Row &At(std::vector<Ref<Row>> &rows, std::size_t number, int Row::*idOf, int id, const Template &row, UiRect &list) {
    const auto from = [&] { return rows.begin() + static_cast<std::ptrdiff_t>(number); };
    auto found = std::find_if(from(), rows.end(), [&](const Ref<Row> &one) { return one->used && (*one).*idOf == id; });
    if (found == rows.end()) {
        found = std::find_if(from(), rows.end(), [](const Ref<Row> &one) { return !one->used; });
        if (found == rows.end()) found = rows.insert(found, row.Copy(&list.Object()).template Need<Row>());
        Input::ReleaseBelow((*found)->Object());
    }
    std::rotate(from(), found, found + 1);
    return *rows[number];
}

/// The list's upper edge is 0.
template <class Row> void Place(Row &row, float height, std::size_t number) {
    UiRect &rect = *row.mainRect;
    rect.SetAnchoredPosition({rect.AnchoredPosition().x, -height * (static_cast<float>(number) + 0.5f)});
}

/// Those below move up; the row waits at the end to be used again.
template <class Row> void Remove(std::vector<Ref<Row>> &rows, Row &row, float height) {
    row.used = false;
    row.Object().SetActive(false);
    const auto found = std::find(rows.begin(), rows.end(), &row);
    if (found == rows.end()) return;
    std::rotate(found, found + 1, rows.end());
    for (std::size_t i = 0; i < rows.size(); ++i)
        Place(*rows[i], height, i);
}

/// Of a thousand rows only those near what is seen are active.
template <class Row> void ShowNear(const UiRect &list, const std::vector<Ref<Row>> &rows) {
    constexpr float Near = 500; // units from the list's visible upper edge
    if (!list.Object().IsActiveInTree()) return;
    for (const Ref<Row> &row : rows) {
        if (row->Object().Parent() != &list.Object()) continue;
        const float height = list.AnchoredPosition().y + row->mainRect->AnchoredPosition().y;
        row->Object().SetActive(row->used && std::abs(height) <= Near);
    }
}

}
