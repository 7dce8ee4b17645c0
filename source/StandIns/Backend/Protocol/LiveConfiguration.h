#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// The configuration that designers change without a new build: content/backend/config/ has a file for each root key.
// Each answer to a client contains it under the out-of-band key "c", whole or as a delta, until the client acknowledges
// its version.
class LiveConfiguration : public Service {
public:
    explicit LiveConfiguration(Frame &frame);

    // The configuration for all players, without the changes for single ones.
    Dictionary Tree();
    int32_t Version();
    // Sets the value at a path such as "game.maxEpisodes", whatever the seed says; null removes the path. As in the
    // seed, marks in the value are replaced, such as {"@afterFirstStart": SECONDS} by a time.
    void Change(std::string_view path, const Value &value);

    // The labels of all players: their test groups, such as "shop:new". Sent with the next configuration.
    List Labels();
    void SetLabels(const List &labels);

    // What a service needs to add something to the configuration.
    struct Contributor {
        // Returns all that the contribution depends on, so that changes are noticed. Called at every request.
        std::function<List()> state;
        // Adds one service's part to the configuration's tree. What Change() has set is applied afterwards.
        std::function<void(const Dictionary &tree)> contribute;
    };
    void AddContributor(Contributor contributor);

    // What the configuration has for one player alone. The fingerprint ("cf") and the labels tell clients and analysts
    // where the deltas come from.
    struct Variant {
        List deltas;
        std::string fingerprint;
        List labels;
    };
    void SetVariants(std::function<Variant(const std::string &player)> variants);
    Dictionary TreeOfPlayer(const std::string &player) { return TreeWith(VariantOf(player).deltas); }
    List LabelsOfPlayer(const std::string &player) { return LabelsWith(VariantOf(player)); }
    Dictionary TreeWith(const List &deltas);

    // Stores the tree, and returns the version by which TreeOf finds it. The version also depends on the fingerprint of
    // the player's Variant, so that clients are sent a new fingerprint even if the tree is the same.
    int32_t Remember(const Dictionary &tree, const std::string &fingerprint = "");
    // Null for an unknown version.
    Dictionary TreeOf(int64_t version);

private:
    // The configuration as it was last asked for. Kept, since every request asks for it and it seldom changes.
    struct Current {
        // The changes and the services' data that the tree was made from: it is kept while they stay the same.
        List state = nullptr;
        Dictionary tree = nullptr;
        int32_t version = 0;
    };
    const Current &Now();
    Dictionary Update(const Call &call);
    int64_t AcknowledgedVersion(const Call &call);
    Variant VariantOf(const std::string &player);
    List LabelsWith(const Variant &variant);
    void AddFingerprint(const Dictionary &news, const std::string &player, const std::string &fingerprint);
    List Changes();

    const Dictionary seeded;
    Current current;
    std::vector<Contributor> contributors;
    std::function<Variant(const std::string &)> variants;
};

}
