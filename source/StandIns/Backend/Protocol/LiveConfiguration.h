#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// The configuration that designers change without a new build: the seed's config/, a file for each root key. It rides
// down (out of band "c") whole or as a delta, with every answer until the client has acknowledged its version.
class LiveConfiguration : public Service {
public:
    explicit LiveConfiguration(Frame &frame);

    // What all players have.
    Dictionary Tree();
    int32_t Version();
    // Sets a path such as "game.maxEpisodes" over the seed; null removes it. The value may hold the seed's marks.
    void Change(std::string_view path, const Value &value);

    // They go down with the next configuration.
    List Labels();
    void SetLabels(const List &labels);

    // For a service that has something to say in the configuration.
    struct Contributor {
        // All that it depends on. Every request asks for this.
        std::function<List()> state;
        // Changes the seed's tree.
        std::function<void(const Dictionary &tree)> contribute;
    };
    void AddContributor(Contributor contributor);

    // What single players have instead: the changes of each delta that fits, the fingerprint that tells them and
    // analysts what these come from ("cf"), and the names of that.
    struct Variant {
        List deltas;
        std::string fingerprint;
        List labels;
    };
    void SetVariants(std::function<Variant(const std::string &player)> variants);
    Dictionary TreeOfPlayer(const std::string &player) { return TreeWith(VariantOf(player).deltas); }
    List LabelsOfPlayer(const std::string &player) { return LabelsWith(VariantOf(player)); }
    Dictionary TreeWith(const List &deltas);

    // Answers the tree's version, by which it can be found from then on. One with a fingerprint has another version, so
    // that the fingerprint is acknowledged too.
    int32_t Remember(const Dictionary &tree, const std::string &fingerprint = "");
    // None for a version that is not known.
    Dictionary TreeOf(int64_t version);

private:
    // As it was last asked for. Every request does so, and it seldom changes meanwhile.
    struct Current {
        // The changes, and what the contributors depend on.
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
