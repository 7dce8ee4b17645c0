#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

#include <optional>

namespace StandIns {

// The copy of each player's state tree ("srcv", "dsu", "wsu"). The device owns the tree, so a whole tree always
// replaces the copy. A delta is applied to the version that it was made for; for any other version, or if the delta
// does not fit, the whole tree is asked for. If several devices play on one social id, a device that has missed a
// change of another gets the current tree, and adds its own changes to it.
//
// A player plays on a state of their own, or on that of a social id, whose versions end in ":" and that id. A new
// social id adopts the player's state; one that has a state already hands that to the device.
class PlayerStates : public Service {
public:
    explicit PlayerStates(Frame &frame);

    // The tree that the player plays on, with the backend's own changes; null before their first upload.
    Dictionary Tree(std::string_view player);
    // Returns the tree that tells how far a player is. Before the player's first upload, that is the tree of newcomers.
    Dictionary OrNewcomers(const Dictionary &tree) const { return tree ? tree : newcomers; }
    // Sets the tree that newcomers begin with. If it is null, as at first, nobody is known before their first upload.
    void SetNewcomers(const Dictionary &tree) { newcomers = tree; }
    // Makes a change of the backend's own, which is sent with the player's next updates until it is acknowledged. Null
    // removes the path.
    void Change(std::string_view player, std::string_view path, const Value &value);
    // Replaces the whole tree, and sends it like the changes of Change(). To a player without a tree, "srcv" offers
    // this one.
    void Replace(std::string_view player, const Dictionary &tree);
    // Stores the tree as an upload would: nothing is sent to the player.
    void Store(std::string_view player, const Dictionary &tree);

    // Empty for a player on their own state.
    std::string SocialIdOf(std::string_view player);
    // Null if the social id has no state.
    Dictionary SocialTree(std::string_view socialId);
    // The tree of a player of the account service, whose social id is "pid" and the player's id.
    Dictionary TreeOfAccount(std::string_view player);
    // The player who has last come to play on that account's state; empty if there is none.
    std::string PlayerOfAccount(std::string_view player);
    void StoreSocial(std::string_view socialId, const Dictionary &tree);
    void RemoveSocial(std::string_view socialId);

    // Answers the start of a client that lives in a web page, and ends the updates of any earlier page.
    Dictionary OpenPage(const Call &call);

private:
    struct State {
        // The player or the social id; one of them is empty.
        std::string player;
        std::string socialId;
        int64_t version = 0;
        // The state's tree at `version`.
        Dictionary tree = nullptr;
        // The backend's own changes, as a delta, and how many of them were sent with `version`.
        List changes;
        size_t sentChanges = 0;
        // The player whose tree the social id has adopted, until they play on another tree.
        std::string adopter;
        std::string agent;

        std::string VersionText() const;
        // Whether the device plays on this state, judging by the version that it shows.
        bool IsOnDevice(std::string_view caller, std::string_view deviceVersion) const;
        Dictionary Current() const;
    };

    // A device's last change in the state of a social id: the version that it was based on, and the one that it has
    // made.
    struct LastUpdate {
        std::string base;
        int64_t version = 0;
    };
    // Only the latest of each device are remembered.
    static constexpr int64_t UPDATES_KEPT = 1000;
    void NoteUpdate(std::string_view player, const State &state, std::string_view base, std::string_view digest);
    LastUpdate LastUpdateOf(std::string_view player, std::string_view socialId);
    // Whether a device has made this very change before.
    bool HasHad(std::string_view player, std::string_view socialId, std::string_view base, const Value &update);

    // A state that was never saved has the tree of the seed's states/SOCIAL-ID.json, or none.
    State Load(std::string_view player, std::string_view socialId);
    State PlayedBy(std::string_view player);
    void Save(const State &state);
    void PlayOn(std::string_view player, const State &state);

    Dictionary Offer(const Call &call);
    Dictionary Update(const Call &call);
    Dictionary UpdateFromPage(const Call &call);
    Dictionary Apply(State &state, bool isCurrent, const Value &update);

    const std::map<std::string, Dictionary, std::less<>> seeded;
    Dictionary newcomers = nullptr;
};

}
