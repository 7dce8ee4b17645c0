#pragma once

#include "StandIns/Backend/Administration/AdministeredResources.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"

namespace StandIns {

class CohortRules;

// Changes the live configuration for single players, by the modifications and A/B tests in the administration's record
// set "production". Their actions of the type "configChange" list the changes in their template's input "deltas", such
// as [["game.maxEpisodes", 9], ["shop.sale"]]; a path without a value is removed. The modifications and tests with the
// highest priority are applied last.
//
// A device group blocks, allows or forces modifications and tests for its players. An allowed one counts as released,
// unless it is not set up yet or removed; a forced one also ignores its cohorts. Players in the group get the latest
// version of these modifications and tests, all others the approved version.
class LiveAdjustments : public Service {
public:
    explicit LiveAdjustments(Frame &frame);

    // Returns which modifications and A/B tests the configuration with this fingerprint contains, or null if it is
    // unknown: {"id": ..., "mods": [ids], "abtests": {id: group}, "snapshotUrl": ...}. If there is also a list
    // "present", those in it apply in their latest version, all others in the approved one.
    Dictionary Fingerprint(std::string_view id);
    // Returns the live configuration with the modifications and tests that the fingerprint lists, as they are now.
    Dictionary Snapshot(const Dictionary &fingerprint);

    // Null for an action that changes no configuration.
    static Value DeltaOf(const Dictionary &action);
    // Throws if the changes of the action are no delta.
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
