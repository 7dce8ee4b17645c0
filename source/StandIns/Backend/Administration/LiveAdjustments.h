#pragma once

#include "StandIns/Backend/Administration/AdministeredResources.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"

namespace StandIns {

class CohortRules;

// What the modifications and A/B tests of "production" make of the live configuration for each player. The changes of
// their actions lie over everybody's configuration, those of the highest priority on top. Such an action has the type
// "configChange", and its template's input "deltas" is a delta: [["game.maxEpisodes", 9], ["shop.sale"]].
//
// A device group blocks, allows or forces them for its players. What is allowed counts as released, unless it is not
// set up yet or removed, and what is forced does for any cohort. Of both they get the present version, all others the
// one that was approved.
class LiveAdjustments : public Service {
public:
    explicit LiveAdjustments(Frame &frame);

    // {"id": ..., "mods": [ids], "abtests": {id: group}, "snapshotUrl": ...}, or none for one that was never sent.
    // Those that testers get in their present version are also in the list "present".
    Dictionary Fingerprint(std::string_view id);
    // The configuration that it stands for, as it would be now.
    Dictionary Snapshot(const Dictionary &fingerprint);

    // Null for an action that changes no configuration.
    static Value DeltaOf(const Dictionary &action);
    // Throws for an action whose changes are none.
    static void CheckDeltaOf(const Dictionary &action);
    // Where the player's identifier is in 0 to the test's modulus.
    static int32_t BucketOf(const Dictionary &test, std::string_view identifier);

private:
    struct Adjustment {
        Dictionary record;
        // As they were approved, by their ids; none for the present ones.
        Dictionary actions = nullptr;
        // Of a test.
        std::string group = {};
    };

    LiveConfiguration::Variant VariantOf(const std::string &player);
    Dictionary DeviceGroupOf(const CohortRules &rules);
    std::vector<Adjustment> AdjustmentsFor(CohortRules &rules);
    Adjustment ApprovedOr(const ResourceKind &kind, const Dictionary &present);
    // Whether the player is in them; without any cohorts, everybody is.
    bool AreCohortsMet(const Dictionary &record, CohortRules &rules);
    // Without rules those for any player.
    List DeltasOf(const std::vector<Adjustment> &adjustments, CohortRules *rules);
    // Whether the player is in the subcohort that it is limited to.
    bool IsFor(const Dictionary &action, CohortRules &rules);
    std::string RememberFingerprint(const std::vector<Adjustment> &adjustments);

    AdministeredResources &resources;
};

}
