#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// When campaigns run, what triggers them, and where on the screen their badges stand.
class CRMConfig final : public Norvex::AbstractConfigRoot {
public:
    // Distances from the edges of the screen, in pixels. A negative one is not set.
    struct LayoutData {
        int32_t top = -1, bottom = -1, left = -1, right = -1;

        void FromObject(const Value &value);
        static void Describe(TypeDescription<LayoutData> type);
    };
    struct CRMBadgeLayout {
        LayoutData portrait, landscape;

        void FromObject(const Value &value);
        static void Describe(TypeDescription<CRMBadgeLayout> type);
    };

    bool enabled = false;
    // Campaigns run above this level.
    int32_t minLevel = 0;
    // The scale of the campaigns' popups; 0 leaves them at their normal size.
    float scale = 0;

    // The values that trigger campaigns. Reading the configuration again only adds boosters to these sets.
    int32_t outOfCurrencyThreshold = 0;
    std::set<std::string> OutOfBoostersTriggerBoosters;
    // Wins in a row, or losses as a negative number; 0 is off.
    int32_t StreakActiveWinLoseTrigger = 0;
    // Triggers a campaign when one of these timed boosters has at most this many seconds left; 0 is off.
    int64_t TimedBoosterActiveTimeTrigger = 0;
    std::set<std::string> TimedBoosterActiveTimeBoosters;

    // Not read from the live configuration: designers set these in the "baseConfig" of this root's entry in
    // configRoots.json.
    CRMBadgeLayout loadingScreen, mapScreen;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<CRMConfig> type);
};

}
