#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

#include <optional>

namespace StandIns {

// The backend's copy of each player's state tree. The request "srcv" reads it; "dsu" and "wsu" update it. The device
// owns the tree, so a whole tree replaces the copy. A delta is applied if it fits and was made for the copy's version.
// Otherwise the answer asks for the whole tree.
//
// A player plays on a state of their own, or on that of a social id, which several devices can share. The versions of a
// shared state end in ":" and the social id. A social id without a state takes over the player's; one that has a state
// hands it to the device. A device that has missed another's change is sent the current tree, and adds its own changes
// to it.
class PlayerStates : public Service {
public:
    explicit PlayerStates(Frame &frame);

    // The player's current state tree, with the backend's own changes; null before their first upload.
    Dictionary Tree(std::string_view player);
    // Returns `tree`, or the newcomers' tree if it is null, as it is before a player's first upload.
    Dictionary OrNewcomers(const Dictionary &tree) const { return tree ? tree : newcomers; }
    // Sets the tree that players are taken to have before their first upload. It is null at first: then they have none.
    void SetNewcomers(const Dictionary &tree) { newcomers = tree; }
    // Makes a change of the backend's own, which is sent with the player's next updates until it is acknowledged. Null
    // removes the path.
    void Change(std::string_view player, std::string_view path, const Value &value);
    // Replaces the player's tree, and sends the new one with the next updates, as Change() does. If the player had no
    // tree, the device gets this one when it asks for a tree ("srcv").
    void Replace(std::string_view player, const Dictionary &tree);
    // Stores the tree as if the player's device had just uploaded it, so it isn't sent to the device.
    void Store(std::string_view player, const Dictionary &tree);

    // The social id whose state the player plays on; empty if the player has a state of their own.
    std::string SocialIdOf(std::string_view player);
    // Null if the social id has no state.
    Dictionary SocialTree(std::string_view socialId);
    // Returns an account's state. `player` is the account's id; its social id is the same with "pid" in front.
    Dictionary TreeOfAccount(std::string_view player);
    // Returns the id of the player who has last played on an account's state; empty if nobody has. Here `player` is the
    // id of the account.
    std::string PlayerOfAccount(std::string_view player);
    void StoreSocial(std::string_view socialId, const Dictionary &tree);
    void RemoveSocial(std::string_view socialId);

    // Answers the start of a client that lives in a web page. From then on, updates of the same state by earlier pages
    // are refused.
    Dictionary OpenPage(const Call &call);

private:
    struct State {
        // Whose state this is: a player's, or that of a social id. The other field is empty.
        std::string player;
        std::string socialId;
        int64_t version = 0;
        // The state's tree at `version`.
        Dictionary tree = nullptr;
        // The backend's own changes, as a delta, and how many of them were sent with `version`.
        List changes;
        size_t sentChanges = 0;
        // The player with whose state this social id began; empty once he has changed to another id. His device may
        // still send versions without a social id.
        std::string adopter;
        std::string agent;

        std::string VersionText() const;
        // Whether the caller's device has this state, even if only an older version of it. `deviceVersion` is the
        // version that the device says it has.
        bool IsOnDevice(std::string_view caller, std::string_view deviceVersion) const;
        Dictionary Current() const;
    };

    // A device's last change in the state of a social id: the version that it was based on, and the one that it has
    // made.
    struct LastUpdate {
        std::string base;
        int64_t version = 0;
    };
    // How many of each device's latest updates are remembered.
    static constexpr int64_t UPDATES_KEPT = 1000;
    void NoteUpdate(std::string_view player, const State &state, std::string_view base, std::string_view digest);
    LastUpdate LastUpdateOf(std::string_view player, std::string_view socialId);
    // Whether a device has made this very change before.
    bool HasHad(std::string_view player, std::string_view socialId, std::string_view base, const Value &update);

    // Loads the state of the social id, or the player's own if that is empty. The tree of a state that was never saved
    // comes from content/backend/states/SOCIAL-ID.json. Without that file it is null.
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
