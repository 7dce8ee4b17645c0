/*
 * Wraps one SQLite connection: callers pass literal SQL with parameters and get back Value trees.
 * Run(), Row(), Column() and Cell() all build on Rows(), which takes a cached statement from
 * Prepare(), binds the parameters, steps through the result and converts each cell. Define() and
 * EmptyTablesBut() use Execute() instead, which keeps no statement. Check() turns failing result
 * codes into a DatabaseError.
 */
#include "StandIns/Backend/Database.h"

#include "Foundation/Conversion.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"

#include <fstream>
#include <sqlite3.h>

namespace StandIns {

static Value CellOf(sqlite3_stmt *row, int column) {
    switch (sqlite3_column_type(row, column)) {
    case SQLITE_NULL:
        return {};
    case SQLITE_INTEGER:
        return int64_t(sqlite3_column_int64(row, column));
    case SQLITE_FLOAT:
        return sqlite3_column_double(row, column);
    }
    const auto *characters = reinterpret_cast<const char *>(sqlite3_column_text(row, column));
    const std::string_view text(characters, size_t(sqlite3_column_bytes(row, column)));
    // SQLite knows a declared type only for a plain column of a table. JSON text that an
    // expression computes has none, so it comes back as text and not as a tree.
    const char *type = sqlite3_column_decltype(row, column);
    return type && type == std::string_view("JSON") ? Json::Parse(text) : Value(text);
}

// sqlite3_close() refuses while statements are left. `prepared` is declared after `connection`, so
// it is destroyed first and its statements are finalized by then.
void Database::Free::operator()(sqlite3 *made) const { sqlite3_close(made); }

void Database::Free::operator()(sqlite3_stmt *made) const { sqlite3_finalize(made); }

// Lets only the user read the file, since it holds keys and the players' states. SQLite gives the files beside it the
// same permissions.
static void KeepFromOthers(const std::filesystem::path &file) {
    std::error_code unsupported;
    // Creates a missing file here, so that its permissions are set before anything is written to it. An empty file is a
    // valid database, too.
    if (!std::filesystem::exists(file, unsupported))
        std::ofstream(file, std::ios::app);
    for (const char *suffix : {"", "-wal", "-shm"})
        std::filesystem::permissions(file.string() + suffix,
                                     std::filesystem::perms::owner_read | std::filesystem::perms::owner_write,
                                     unsupported);
}

Database::Database(const std::filesystem::path &file) {
    if (file.has_parent_path())
        std::filesystem::create_directories(file.parent_path());
    if (!file.empty())
        KeepFromOthers(file);
    sqlite3 *opened = nullptr;
    const int result = sqlite3_open(file.empty() ? ":memory:" : std::filesystem::absolute(file).c_str(), &opened);
    // Takes ownership before the check, as SQLite can hand out a connection even when opening
    // fails. Check() reads the message from it, and it must still be closed.
    connection.reset(opened);
    Check(result);
    sqlite3_busy_timeout(opened, 1000);
    Define("PRAGMA synchronous = OFF; PRAGMA journal_mode = WAL");
}

void Database::MakeDurable() { Define("PRAGMA synchronous = NORMAL"); }

void Database::Define(Sql statements) { Execute(statements.text); }

void Database::Run(Sql statement, Parameters parameters) { Rows(statement, parameters); }

std::vector<Dictionary> Database::Rows(Sql query, Parameters parameters) {
    // Resets the cached statement on every way out, errors included, so that it can run again.
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_reset)> running(Prepare(query), &sqlite3_reset);
    sqlite3_stmt *statement = running.get();
    // A reset keeps the old bindings, so a parameter that was left out would silently reuse the
    // value of an earlier call.
    if (size_t(sqlite3_bind_parameter_count(statement)) != parameters.size())
        throw DatabaseError(std::string("Wrong number of parameters for ") + query.text);
    for (int position = 1; const Value &parameter : parameters)
        Check(Bind(statement, position++, parameter));

    std::vector<Dictionary> rows;
    int result = SQLITE_OK;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
        const Dictionary &row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(statement); ++column)
            row.Set(sqlite3_column_name(statement, column), CellOf(statement, column));
    }
    Check(result);
    return rows;
}

Dictionary Database::Row(Sql query, Parameters parameters) {
    const std::vector<Dictionary> rows = Rows(query, parameters);
    return rows.empty() ? nullptr : rows.front();
}

List Database::Column(Sql query, Parameters parameters) {
    const List cells;
    for (const Dictionary &row : Rows(query, parameters))
        cells.Add((*row.begin()).value);
    return cells;
}

Value Database::Cell(Sql query, Parameters parameters) {
    const List cells = Column(query, parameters);
    return cells.IsEmpty() ? Value() : cells[0];
}

void Database::EmptyTablesBut(std::string_view spared) {
    // instr() counts from 1: for "kept", a table "kept_keys" gives 1 and is spared, while "unkept"
    // gives 3 and is emptied. A table's name can't be a parameter, so it is quoted, with quotes
    // inside it doubled.
    for (const Value &table :
         Column("SELECT name FROM sqlite_schema WHERE type = 'table' AND instr(name, ?) != 1", {spared}))
        Execute(("DELETE FROM \"" + Replace(table.AsText(), "\"", "\"\"") + '"').c_str());
}

void Database::Execute(const char *statements) {
    Check(sqlite3_exec(connection.get(), statements, nullptr, nullptr, nullptr));
}

sqlite3_stmt *Database::Prepare(Sql statement) {
    // The key is the literal's address, not its text, so equal literals may be prepared twice. If
    // preparing fails, the entry stays empty and the next call tries again.
    std::unique_ptr<sqlite3_stmt, Free> &kept = prepared[statement.text];
    if (!kept) {
        sqlite3_stmt *made = nullptr;
        Check(sqlite3_prepare_v2(connection.get(), statement.text, -1, &made, nullptr));
        kept.reset(made);
    }
    return kept.get();
}

int Database::Bind(sqlite3_stmt *statement, int position, const Value &parameter) {
    if (parameter.IsNull())
        return sqlite3_bind_null(statement, position);
    if (parameter.IsInteger() || parameter.Is<bool>())
        return sqlite3_bind_int64(statement, position, Convert<int64_t>(parameter));
    if (parameter.IsNumber())
        return sqlite3_bind_double(statement, position, Convert<double>(parameter));
    const std::string text = parameter.IsText() ? std::string(parameter.AsText()) : Json::Stringify(parameter);
    // Has SQLite copy the text, which is gone when this method returns, before the statement runs.
    return sqlite3_bind_text64(statement, position, text.data(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
}

void Database::Check(int result) const {
    if (result != SQLITE_OK && result != SQLITE_DONE)
        throw DatabaseError(sqlite3_errmsg(connection.get()));
}

// Outside a transaction, SAVEPOINT starts one. When nested, the shared name means the innermost
// savepoint, so transactions must end in reverse order, and only the outermost release commits to
// the database.
Database::Transaction::Transaction(Database &database) : database(database) { database.Run("SAVEPOINT work"); }

// ROLLBACK TO undoes the changes but keeps the savepoint, hence the RELEASE. Calls SQLite
// directly, since Execute() could throw, which a destructor must not.
Database::Transaction::~Transaction() {
    // Ignores a failure, which only means that an error has rolled the transaction back already.
    if (!isCommitted)
        sqlite3_exec(database.connection.get(), "ROLLBACK TO work; RELEASE work", nullptr, nullptr, nullptr);
}

void Database::Transaction::Commit() {
    database.Run("RELEASE work");
    // Set only after the release has worked: if Run() throws, the destructor still rolls back.
    isCommitted = true;
}

}
