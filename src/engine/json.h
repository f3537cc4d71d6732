#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// Fills a record from an object of a web answer, by the names of its fields. What is missing or of another kind keeps
/// its value.
class Json {
public:
    explicit Json(std::string_view text);
    ~Json();

    bool Good() const; // the text is an object
    void Read(const char *name, int &value) const;
    void Read(const char *name, float &value) const;
    void Read(const char *name, bool &value) const; // 1 counts as true
    void Read(const char *name, std::string &value) const;
    void Read(const char *name, std::vector<int> &values) const;
    void Read(const char *name, std::vector<std::string> &values) const;
    void Each(const char *name, const std::function<void(const Json &)> &entry) const; // of a list of objects

private:
    struct Object;
    explicit Json(std::unique_ptr<Object> object);
    std::unique_ptr<Object> object;
};

}
