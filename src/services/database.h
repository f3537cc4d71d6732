#pragma once

#include "engine/database_file.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <future>
#include <string>
#include <type_traits>
#include <variant>
#include <vector>

namespace services {

/// A small database in one file that only its owner can read, or in memory. Values are bound, never part of a
/// statement. What was written survives a killed program. Errors are thrown. A file that turns out to be damaged is
/// mended before the next question.
class Database {
public:
    using Value = std::variant<std::int64_t, std::string>;
    struct Row {
        std::vector<std::string> fields;
        int Int(std::size_t field) const;
        std::int64_t Long(std::size_t field) const;
        const std::string &Text(std::size_t field) const { return fields.at(field); }
    };

    /// The query has an answer in each sound file.
    explicit Database(const std::string &file, const char *query = "SELECT 1");
    ~Database();
    Database(const Database &) = delete;
    Database &operator=(const Database &) = delete;

    /// The statement's text must outlive the database: it is prepared once.
    template <class... Values> std::vector<Row> Ask(const char *statement, const Values &...values) {
        return Run(statement, {Bound(values)...});
    }
    std::vector<Row> Run(const char *statement, const std::vector<Value> &values);
    void Do(const std::string &statement); // once, without values
    /// The first field of the answer, 0 without one.
    template <class... Values> int Number(const char *statement, const Values &...values) {
        const std::vector<Row> rows = Ask(statement, values...);
        return rows.empty() ? 0 : rows[0].Int(0);
    }
    int LastRow() const; // number of the row that was added last

    /// What is written in it is written together, or after an error not at all.
    void Together(const std::function<void()> &changes);

    void KeepCopies(); // beside the program

private:
    template <class T> static Value Bound(const T &value) {
        if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
            return static_cast<std::int64_t>(value);
        else
            return std::string(value);
    }

    void Open();
    void TakeRoomToGrow();
    void Close();
    std::string Error(); // the last one

    const std::string name;
    const engine::database_file::Signs signs;
    engine::database_file::Connection file;
    std::vector<std::pair<const char *, sqlite3_stmt *>> prepared;
    std::future<void> copying;
    std::atomic<bool> damaged = false; // as far as anybody has noticed
    bool together = false;
};

}
