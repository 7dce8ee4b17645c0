#pragma once

#include "StandIns/Backend/Administration/ResourceKind.h"
#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The records that producers administer, such as A/B tests, in two sets. Players get what is released in "production",
// as it was last approved. Nobody plays with "staging".
//
// Both sets begin as copies of the seed's administration/KIND.json, whose released records count as approved. Each
// record is copied only once: from then on, only producers change it, and it outlasts a wipe.
class AdministeredResources : public Service {
public:
    static constexpr std::string_view Production = "production";
    static constexpr std::string_view Staging = "staging";

    explicit AdministeredResources(Frame &frame);

    // Returns the environment; an unknown one is refused with 404.
    static std::string CheckedEnvironment(const std::string &environment);

    // All records of the kind, the oldest first.
    std::vector<Dictionary> All(std::string_view environment, const ResourceKind &kind);
    // Null for an unknown id.
    Dictionary Find(std::string_view environment, const ResourceKind &kind, std::string_view id);
    // The live records, and those with these ids, live or not. Kinds without a state have no live records.
    std::vector<Dictionary> LiveOrNamed(std::string_view environment, const ResourceKind &kind, const List &ids);
    // Whether there is any record that a player might get.
    bool HasLiveOrMarked(std::string_view environment);

    // Adds a record with a new id, in the state ReleaseStates::First. Change() keeps the record's id and state,
    // whatever the new version says.
    Dictionary Add(std::string_view environment, const ResourceKind &kind, const Dictionary &record,
                   std::string_view author);
    Dictionary Change(std::string_view environment, const ResourceKind &kind, std::string_view id,
                      const Dictionary &record, std::string_view author);
    Dictionary Move(std::string_view environment, const ResourceKind &kind, std::string_view id, std::string_view state,
                    std::string_view author);
    void Remove(std::string_view environment, const ResourceKind &kind, std::string_view id);

    // What waits for an approval before it changes the game for all players.
    std::vector<std::pair<const ResourceKind *, Dictionary>> Pending(std::string_view environment);
    // The record as it was last approved, with its actions: {"record": ..., "actions": {id: action}}. Null if it never
    // was.
    Dictionary Approved(std::string_view environment, const ResourceKind &kind, std::string_view id);
    // Does nothing if the record no longer waits for an approval.
    void Approve(std::string_view environment, const ResourceKind &kind, std::string_view id, std::string_view author);

private:
    void TakeSeed(const ResourceKind &kind);
    void KeepApproved(std::string_view environment, const ResourceKind &kind, const Dictionary &record);
    Dictionary Save(std::string_view environment, const ResourceKind &kind, const Dictionary &record,
                    std::string_view author);
};

}
