#pragma once

#include "StandIns/Backend/Administration/ResourceKind.h"
#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The records of the administration service, in two sets: players get what is live in the set "production", and nothing
// of "staging". Both begin with the seed's administration/KIND.json, of which each record is taken once; from then on
// it is what the producers have made of it. They belong to no player, so they outlast a wipe.
//
// Players get what is live as it was when it was approved, whatever producers make of it until the next approval. What
// the seed has live counts as approved.
class AdministeredResources : public Service {
public:
    static constexpr std::string_view Production = "production";
    static constexpr std::string_view Staging = "staging";

    explicit AdministeredResources(Frame &frame);

    // The environment itself; another one is refused with 404.
    static std::string CheckedEnvironment(const std::string &environment);

    // In the order in which they were made.
    std::vector<Dictionary> All(std::string_view environment, const ResourceKind &kind);
    // None for an id that is not known.
    Dictionary Find(std::string_view environment, const ResourceKind &kind, std::string_view id);
    // Of what producers release: what is live, and what these ids name.
    std::vector<Dictionary> LiveOrNamed(std::string_view environment, const ResourceKind &kind, const List &ids);
    // Whether any player might get anything.
    bool HasLiveOrMarked(std::string_view environment);

    // A new record gets its id, and begins in the first state. Both stay what they are, whatever a later version says.
    Dictionary Add(std::string_view environment, const ResourceKind &kind, const Dictionary &record,
                   std::string_view author);
    Dictionary Change(std::string_view environment, const ResourceKind &kind, std::string_view id,
                      const Dictionary &record, std::string_view author);
    Dictionary Move(std::string_view environment, const ResourceKind &kind, std::string_view id, std::string_view state,
                    std::string_view author);
    void Remove(std::string_view environment, const ResourceKind &kind, std::string_view id);

    // What waits for an approval before it changes the game for all players.
    std::vector<std::pair<const ResourceKind *, Dictionary>> Pending(std::string_view environment);
    // {"record": ..., "actions": {id: action}}, as players get them. None for what was never approved.
    Dictionary Approved(std::string_view environment, const ResourceKind &kind, std::string_view id);
    // Nothing happens to what doesn't wait any more.
    void Approve(std::string_view environment, const ResourceKind &kind, std::string_view id, std::string_view author);

private:
    void TakeSeed(const ResourceKind &kind);
    void KeepApproved(std::string_view environment, const ResourceKind &kind, const Dictionary &record);
    Dictionary Save(std::string_view environment, const ResourceKind &kind, const Dictionary &record,
                    std::string_view author);
};

}
