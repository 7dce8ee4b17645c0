#pragma once

#include "StandIns/Backend/Administration/AdministeredResources.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"

namespace StandIns {

class CohortRules;

// Gives each player the live configuration as the administration's modifications and A/B tests change it. The one with
// the highest priority is applied last, so it wins.
//
// Device groups are for testers: they can block modifications and tests, allow some that aren't released or approved
// yet, or force them on players whom their cohorts leave out.
class LiveAdjustments : public Service {
public:
    explicit LiveAdjustments(Frame &frame);

    // Returns the modifications and A/B tests in the configuration with this fingerprint, or null if it is unknown:
    // {"id": ..., "mods": [ids], "abtests": {id: group}, "snapshotUrl": ..., "present": [ids]}. Those listed in
    // "present" apply in their latest version, all others in the approved one. An empty "present" is left out.
    Dictionary Fingerprint(std::string_view id);
    // Returns the live configuration with the modifications and tests that the fingerprint lists, as they are now.
    Dictionary Snapshot(const Dictionary &fingerprint);

    // Null for an action that changes no configuration.
    static Value DeltaOf(const Dictionary &action);
    // Throws if the action's list of changes is invalid. A valid one is [["game.maxEpisodes", 9]].
    static void CheckDeltaOf(const Dictionary &action);
    // The player's bucket, from 0 to below the test's modulus.
    static int32_t BucketOf(const Dictionary &test, std::string_view identifier);

private:
    struct Adjustment {
        Dictionary record;
        // The approved versions of the record's actions, by id. Null if their latest versions are to be used.
        Dictionary actions = nullptr;
        // The player's group, if this is a test.
        std::string group = {};
    };

    LiveConfiguration::Variant VariantOf(const std::string &player);
    Dictionary DeviceGroupOf(const CohortRules &rules);
    std::vector<Adjustment> AdjustmentsFor(CohortRules &rules);
    Adjustment ApprovedOr(const ResourceKind &kind, const Dictionary &present);
    // Whether the player is in the record's cohorts; without any cohorts, everybody is.
    bool AreCohortsMet(const Dictionary &record, CohortRules &rules);
    // Returns the deltas of the actions that are for this player; without rules, those of all actions.
    List DeltasOf(const std::vector<Adjustment> &adjustments, CohortRules *rules);
    // Whether the player is in the subcohort that the action is limited to.
    bool IsFor(const Dictionary &action, CohortRules &rules);
    std::string RememberFingerprint(const std::vector<Adjustment> &adjustments);

    AdministeredResources &resources;
};

}
