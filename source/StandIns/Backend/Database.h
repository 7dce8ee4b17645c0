#pragma once

#include "Foundation/Value.h"

#include <filesystem>
#include <map>
#include <memory>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace StandIns {

class DatabaseError : public Error {
    using Error::Error;
};

// An SQL statement. It can only be made of a literal, so nothing from outside can become a part of it.
struct Sql {
    consteval Sql(const char *text) : text(text) {}
    const char *text;
};

// The backend's SQLite file, for one thread at a time. Parameters take the place of each "?". A list or dictionary is
// stored as its JSON text, and comes back as a tree from a column of the type JSON.
class Database {
public:
    using Parameters = std::initializer_list<Value>;

    // Without a file it lives in memory.
    explicit Database(const std::filesystem::path &file);
    // From now on, protects the file against a loss of power. Until then the database never waits for the disk, so that
    // making the tables doesn't hold up a launch.
    void MakeDurable();

    // Several statements without parameters: CREATE TABLE IF NOT EXISTS and the like.
    void Define(Sql statements);
    void Run(Sql statement, Parameters parameters = {});
    // Returns each row as a dictionary, with the names of the columns as keys.
    std::vector<Dictionary> Rows(Sql query, Parameters parameters = {});
    // The first row, or null.
    Dictionary Row(Sql query, Parameters parameters = {});
    // The first column of each row.
    List Column(Sql query, Parameters parameters = {});
    // The first column of the first row, or null.
    Value Cell(Sql query, Parameters parameters = {});

    // Empties all tables but those whose names begin with this text.
    void EmptyTablesBut(std::string_view spared);

    // Undoes all changes that were made while it existed, unless they were committed. Transactions may nest.
    class Transaction {
    public:
        explicit Transaction(Database &database);
        Transaction(const Transaction &) = delete;
        ~Transaction();
        void Commit();

    private:
        Database &database;
        bool isCommitted = false;
    };

private:
    struct Free {
        void operator()(sqlite3 *made) const;
        void operator()(sqlite3_stmt *made) const;
    };

    void Execute(const char *statements);
    sqlite3_stmt *Prepare(Sql statement);
    int Bind(sqlite3_stmt *statement, int position, const Value &parameter);
    void Check(int result) const;

    std::unique_ptr<sqlite3, Free> connection;
    std::map<const char *, std::unique_ptr<sqlite3_stmt, Free>> prepared;
};

}
