/*
 * Keeps the administered records in two tables, one with the current version of each record and
 * one with the version last approved. At the start, the constructor copies the seed into both
 * environments and then stores an approved version for each live record that has none. Add, Change
 * and Move all write through Save, which touches only the current version. An approved version
 * changes only through KeepApproved, so edits stay apart from it until Approve is called. Methods
 * that change a record by its id count on the caller to have checked that it exists.
 */
#include "StandIns/Backend/Administration/AdministeredResources.h"

#include "Foundation/Lenient.h"
#include "GameServices/data/TextLists.h"
#include "StandIns/Backend/Administration/LiveAdjustments.h"
#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

// What the records in the designers' files must contain to have an effect: a known type or state, and in actions of the
// type configChange also the changes ("deltas").
static constexpr Seed::Part TYPE_OF_ACTION[] = {
    {"type",
     "configChange, pvp, leaderboard, gemEvent, prefabSale, sale, storefront, webLink, xpromo, gift, mapBadge, "
     "crmCustomAction, quest",
     true}};
static constexpr Seed::Part RELEASE_STATE[] = {
    {"state",
     "Setup, QA, QAApproved, PendingRelease, Released, PendingHotfix, PendingRemove, Removed, PendingRerelease", true}};
// Looked up by the name of the kind, while the table of actions below is looked up by the record's
// own "type". TakeSeed applies both in turn, so an action of the type configChange must meet both
// lists of demands.
static constexpr Seed::PartsOfType PARTS_OF_KINDS[] = {
    {"actions", TYPE_OF_ACTION}, {"modifications", RELEASE_STATE}, {"abtests", RELEASE_STATE}};
static constexpr Seed::Part PARTS_OF_CHANGE[] = {{"template", "a dictionary", true},
                                                 {"template/templateInputs", "a dictionary", true},
                                                 {"template/templateInputs/deltas", "anything", true}};
static constexpr Seed::PartsOfType PARTS_OF_ACTIONS[] = {{"configChange", PARTS_OF_CHANGE}};

// Both callers select only rows whose record isn't NULL, since a removed record leaves a row
// without one.
static std::vector<Dictionary> RecordsOf(const List &column) {
    std::vector<Dictionary> records;
    for (const Value &record : column)
        records.push_back(record.AsDictionary());
    return records;
}

// The row of a deleted record stays, so that the seed doesn't bring the record back.
AdministeredResources::AdministeredResources(Frame &frame) : Service(frame) {
    // TakeSeed and Save rely on the UNIQUE constraint to notice a record that is already there.
    // The number is assigned on insertion and grows, so ordering by it puts the oldest first. The
    // state is a copy of the one in the record, kept in a column so that queries can select by it.
    database.Define("CREATE TABLE IF NOT EXISTS keptResources(number INTEGER PRIMARY KEY, environment TEXT, kind TEXT,"
                    " id TEXT, state TEXT, record JSON, UNIQUE(environment, kind, id));"
                    "CREATE INDEX IF NOT EXISTS keptResourcesByState ON keptResources(environment, state);"
                    "CREATE TABLE IF NOT EXISTS approvedResources(environment TEXT, kind TEXT, id TEXT, version JSON,"
                    " PRIMARY KEY(environment, kind, id))");
    // All kinds must be in the table before the loop below, because KeepApproved looks up the
    // actions that a record of another kind names.
    for (const ResourceKind &kind : ResourceKind::All())
        TakeSeed(kind);
    for (const ResourceKind &kind : ResourceKind::All()) {
        for (const std::string_view environment : {Production, Staging}) {
            // With an empty list of ids, this gives just the live records.
            for (const Dictionary &record : LiveOrNamed(environment, kind, List())) {
                // Only a missing version is filled in. Otherwise each start would replace what was
                // approved with edits that nobody has approved yet.
                if (!Approved(environment, kind, record["id"].AsText()))
                    KeepApproved(environment, kind, record);
            }
        }
    }
}

void AdministeredResources::TakeSeed(const ResourceKind &kind) {
    const auto recordFrom = [&](const std::string &id, const Value &entry) {
        // The id is the key under which the seed's file lists the entry.
        const Dictionary record{{"id", id}};
        const Dictionary tree = Seed::Check(entry);
        for (const auto &[member, content] : tree)
            if (!kind.HasMember(member))
                frame.Seed().NameOtherKey(member, kind.Members(), {});
        Seed::Check(tree, PARTS_OF_KINDS, kind.name);
        Seed::Check(tree, PARTS_OF_ACTIONS, ValueAt(tree, "type"));
        for (const auto &[member, content] : kind.Checked(tree))
            record.Set(member, content);
        if (kind.name == "actions")
            LiveAdjustments::CheckDeltaOf(record);
        // The time of the first start, not the present one, so the seed's records bear the same
        // times in both environments.
        for (const char *time : {"createdAt", "updatedAt"})
            record.Set(time, frame.FirstStart().UnixMilliseconds());
        return record;
    };
    // An id that is already in the table is ignored, whether its record was edited or removed
    // since. Thus a changed seed adds new ids but doesn't alter old ones.
    for (const Dictionary &record : frame.Seed().ReadMembers("administration/" + std::string(kind.name), recordFrom))
        for (const std::string_view environment : {Production, Staging})
            database.Run("INSERT OR IGNORE INTO keptResources VALUES(null, ?, ?, ?, ?, ?)",
                         {environment, kind.name, record["id"], ValueAt(record, "state"), record});
}

std::string AdministeredResources::CheckedEnvironment(const std::string &environment) {
    if (environment != Production && environment != Staging)
        throw Refusal(404, "There is no such environment");
    return environment;
}

std::vector<Dictionary> AdministeredResources::All(std::string_view environment, const ResourceKind &kind) {
    return RecordsOf(database.Column("SELECT record FROM keptResources WHERE environment = ? AND kind = ?"
                                     " AND record IS NOT NULL ORDER BY number",
                                     {environment, kind.name}));
}

// A removed record is found as null, like an unknown id, since its row holds no record.
Dictionary AdministeredResources::Find(std::string_view environment, const ResourceKind &kind, std::string_view id) {
    return database
        .Cell("SELECT record FROM keptResources WHERE environment = ? AND kind = ? AND id = ?",
              {environment, kind.name, id})
        .AsDictionary();
}

// A record that waits for a hotfix or a removal is still live, hence the three states. The ids are
// passed as one JSON array, which json_each turns into rows. With the ids ["a"], a record "a" in
// the state QA is returned along with all the live ones.
std::vector<Dictionary> AdministeredResources::LiveOrNamed(std::string_view environment, const ResourceKind &kind,
                                                           const List &ids) {
    return RecordsOf(database.Column(
        "SELECT record FROM keptResources WHERE environment = ? AND kind = ? AND record IS NOT NULL"
        " AND (state IN ('Released', 'PendingHotfix', 'PendingRemove') OR id IN (SELECT value FROM json_each(?)))"
        " ORDER BY number",
        {environment, kind.name, ids}));
}

bool AdministeredResources::HasLiveOrMarked(std::string_view environment) {
    // The numbered parameter ?1 lets both searches use the one environment that is passed.
    return database.Cell("SELECT EXISTS(SELECT 1 FROM keptResources WHERE environment = ?1 AND state IN ('Released',"
                         " 'PendingHotfix', 'PendingRemove')) OR EXISTS(SELECT 1 FROM keptResources"
                         " WHERE environment = ?1 AND kind = 'deviceGroups')",
                         {environment}) != Value(int64_t(0));
}

// Sets the time and the author in the caller's own dictionary, despite the const, and returns that
// dictionary. On a conflict the row keeps its number, so an edited record keeps its place in the
// order of All().
Dictionary AdministeredResources::Save(std::string_view environment, const ResourceKind &kind, const Dictionary &record,
                                       std::string_view author) {
    record.Set("updatedAt", frame.Now().UnixMilliseconds());
    record.Set("updatedBy", author);
    database.Run("INSERT INTO keptResources VALUES(null, ?, ?, ?, ?, ?)"
                 " ON CONFLICT DO UPDATE SET state = excluded.state, record = excluded.record",
                 {environment, kind.name, record["id"], ValueAt(record, "state"), record});
    return record;
}

Dictionary AdministeredResources::Add(std::string_view environment, const ResourceKind &kind, const Dictionary &record,
                                      std::string_view author) {
    // Replaces an id that the caller may have set, so a new record can't overwrite a present one.
    record.Set("id", frame.NewId());
    record.Set("createdAt", frame.Now().UnixMilliseconds());
    record.Set("createdBy", author);
    if (kind.HasState())
        record.Set("state", ReleaseStates::First);
    return Save(environment, kind, record, author);
}

Dictionary AdministeredResources::Change(std::string_view environment, const ResourceKind &kind, std::string_view id,
                                         const Dictionary &record, std::string_view author) {
    // The new version replaces the old one as a whole, except for these members. If a record in QA
    // is changed by a version that says "Released", it stays in QA; only Move() changes the state.
    const Dictionary present = Find(environment, kind, id);
    for (const char *lasting : {"id", "createdAt", "createdBy", "state"}) {
        if (const Value *value = present.Find(lasting))
            record.Set(lasting, *value);
    }
    return Save(environment, kind, record, author);
}

// Doesn't check whether the step between the two states is allowed. Administration asks
// ReleaseStates::MayMove first, and Approve() takes the new state from ReleaseStates::Approved.
Dictionary AdministeredResources::Move(std::string_view environment, const ResourceKind &kind, std::string_view id,
                                       std::string_view state, std::string_view author) {
    const Dictionary record = Find(environment, kind, id);
    record.Set("state", state);
    return Save(environment, kind, record, author);
}

void AdministeredResources::Remove(std::string_view environment, const ResourceKind &kind, std::string_view id) {
    // The state must go too, since the searches for live records go by that column.
    database.Run("UPDATE keptResources SET record = NULL, state = NULL WHERE environment = ? AND kind = ? AND id = ?",
                 {environment, kind.name, id});
}

std::vector<std::pair<const ResourceKind *, Dictionary>> AdministeredResources::Pending(std::string_view environment) {
    std::vector<std::pair<const ResourceKind *, Dictionary>> pending;
    for (const ResourceKind &kind : ResourceKind::All()) {
        for (const Dictionary &record : kind.HasState() ? All(environment, kind) : std::vector<Dictionary>()) {
            // ReleaseStates::Approved gives the state to which an approval would lead, and an
            // empty text if the record waits for none.
            if (!ReleaseStates::Approved(ReleaseStates::Of(record)).empty())
                pending.emplace_back(&kind, record);
        }
    }
    return pending;
}

Dictionary AdministeredResources::Approved(std::string_view environment, const ResourceKind &kind,
                                           std::string_view id) {
    return database
        .Cell("SELECT version FROM approvedResources WHERE environment = ? AND kind = ? AND id = ?",
              {environment, kind.name, id})
        .AsDictionary();
}

void AdministeredResources::KeepApproved(std::string_view environment, const ResourceKind &kind,
                                         const Dictionary &record) {
    // The actions are copied as they are now, so a later edit of an action doesn't alter what was
    // approved with this record. They are kept by id: one that is named by both the record and a
    // group is stored once, and an id without an action is left out.
    const Dictionary actions;
    const auto add = [&](const Dictionary &owner) {
        for (const std::string &id : gs::data::TextsOf(ValueAt(owner, "actions"))) {
            if (const Dictionary action = Find(environment, *ResourceKind::Find("actions"), id))
                actions.Set(id, action);
        }
    };
    add(record);
    // Adds the actions of a test's groups.
    if (const Dictionary groups = DictionaryAt(record, "groups")) {
        for (const auto &[name, group] : groups)
            add(DictionaryAt(groups, name));
    }
    database.Run("REPLACE INTO approvedResources VALUES(?, ?, ?, ?)",
                 {environment, kind.name, record["id"], Dictionary{{"record", record}, {"actions", actions}}});
}

void AdministeredResources::Approve(std::string_view environment, const ResourceKind &kind, std::string_view id,
                                    std::string_view author) {
    // The record is read anew, because it may have been moved or removed since the caller listed
    // it.
    const Dictionary record = Find(environment, kind, id);
    const std::string_view state = record ? ReleaseStates::Approved(ReleaseStates::Of(record)) : std::string_view();
    // The move comes first, and its result is what is kept, so the approved version bears the new
    // state and not the pending one.
    if (!state.empty())
        KeepApproved(environment, kind, Move(environment, kind, id, state, author));
}

BACKEND_SERVICE(AdministeredResources)

}
