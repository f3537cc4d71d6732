/*
 * Reads typed fields from a parsed JSON object and leaves the caller's variable as it was where a
 * field is missing or does not fit. A text that is no object is kept as null, in which Find finds
 * nothing, so the Read methods need no check of their own.
 */
#include "engine/json.h"

#include <limits>

#include <nlohmann/json.hpp>

namespace engine {

struct Json::Object {
    nlohmann::json value;

    const nlohmann::json *Find(const char *name) const {
        const auto found = value.find(name);
        return found == value.end() ? nullptr : &*found;
    }
};

namespace {

bool Take(const nlohmann::json &from, int &value) {
    if (!from.is_number()) return false;
    // Goes through double, so fractions are cut off: 2.9 gives 2. 3000000000 is refused, because a
    // cast from beyond the range of int is undefined.
    const double number = from.get<double>();
    if (!(number >= std::numeric_limits<int>::min() && number <= std::numeric_limits<int>::max())) return false;
    value = static_cast<int>(number);
    return true;
}

bool Take(const nlohmann::json &from, std::string &value) {
    if (!from.is_string()) return false;
    value = from.get_ref<const std::string &>();
    return true;
}

template <class T> void TakeAll(const nlohmann::json *from, std::vector<T> &values) {
    if (!from || !from->is_array()) return;
    values.clear();
    // An entry of the wrong kind keeps its place with an empty value: [1, "x", 3] gives 1, 0, 3 as
    // numbers.
    for (const nlohmann::json &entry : *from)
        Take(entry, values.emplace_back());
}

}

Json::Json(std::string_view text) : object(std::make_unique<Object>()) {
    // With false as the last argument a broken text does not throw, but gives a discarded value,
    // which is no object either.
    object->value = nlohmann::json::parse(text, nullptr, false);
    if (!object->value.is_object()) object->value = nullptr;
}
Json::Json(std::unique_ptr<Object> object) : object(std::move(object)) {}
// Defined here, where Object is complete, as unique_ptr needs to delete it.
Json::~Json() = default;

bool Json::Good() const { return object->value.is_object(); }

void Json::Read(const char *name, int &value) const {
    if (const auto *found = object->Find(name)) Take(*found, value);
}

void Json::Read(const char *name, float &value) const {
    if (const auto *found = object->Find(name); found && found->is_number()) value = found->get<float>();
}

void Json::Read(const char *name, bool &value) const {
    const auto *found = object->Find(name);
    if (found && found->is_boolean()) value = found->get<bool>();
    // Numbers come this way: 1 gives true, 0 and 2 give false. A real boolean fails in Take and
    // keeps what the line above has set.
    if (int number = 0; found && Take(*found, number)) value = number == 1;
}

void Json::Read(const char *name, std::string &value) const {
    if (const auto *found = object->Find(name)) Take(*found, value);
}

void Json::Read(const char *name, std::vector<int> &values) const { TakeAll(object->Find(name), values); }
void Json::Read(const char *name, std::vector<std::string> &values) const { TakeAll(object->Find(name), values); }

void Json::Each(const char *name, const std::function<void(const Json &)> &entry) const {
    const auto *found = object->Find(name);
    if (!found || !found->is_array()) return;
    // The entry is copied into a Json that lives for this one call, so the callback must not keep
    // a reference to it.
    for (const nlohmann::json &one : *found)
        if (one.is_object()) entry(Json(std::make_unique<Object>(Object{one})));
}

}
