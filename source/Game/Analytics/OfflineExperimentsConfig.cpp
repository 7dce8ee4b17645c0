/*
 * Writes experiment cohorts that arrive by configuration into the localExperiments part of the
 * player's state. Both config classes hand their value to StoreCohorts and differ only in the
 * predicate that decides, experiment by experiment, whether the cohort is written. One predicate
 * looks at the session count, the other at the cohort that is already stored.
 */
#include "Game/Analytics/OfflineExperimentsConfig.h"

#include "Game/Player/User.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Services.h"
#include "Engine/State/UntypedDictionaryHelper.h"
#include "GameServices/Client.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr std::string_view localExperiments = "localExperiments";

static void StoreCohorts(const Value &cohorts,
                         const std::function<bool(const Dictionary &state, std::string_view experiment)> &isDue) {
    // Anything but a dictionary, null included, leaves the state as it is.
    if (!cohorts.IsDictionary())
        return;
    bool isChanged = false;
    for (const auto &[experiment, cohort] : cohorts.AsDictionary()) {
        if (const Dictionary state = Services::Client()->State(); isDue(state, experiment)) {
            UntypedDictionaryHelper::SetAtPath(state, localExperiments, experiment, cohort.Clone());
            isChanged = true;
        }
    }
    // One Update covers all the cohorts written above; when none was due, it isn't called.
    if (isChanged)
        Services::Client()->Update();
}

void OfflineExperimentsConfig::FromObject(const Value &value) {
    StoreCohorts(value, [](const Dictionary &state, std::string_view) {
        // During the first session, sessionCount is 0 until the player's model is made, and 1 from then on.
        const int32_t firstSession = User::Initialized() ? 1 : 0;
        // With a player model, a count of 1 passes (1 <= 1) and 2 doesn't. Without one, a count of
        // 1 means an earlier session and fails (1 <= 0). A missing count reads as 0 and passes.
        return UntypedDictionaryHelper::GetAtPath<int32_t>(state, "sessions", "sessionCount", 0) <= firstSession;
    });
}

void OfflineExperimentsRemovalConfig::FromObject(const Value &value) {
    StoreCohorts(value, [](const Dictionary &state, std::string_view experiment) {
        // An experiment with no stored cohort reads as 0 and is left alone. Once a player has gone
        // from 2 to, say, 1, the same config no longer matches.
        return UntypedDictionaryHelper::GetAtPath<int32_t>(state, localExperiments, experiment, 0) == 2;
    });
}

void OfflineExperimentsConfig::Describe(TypeDescription<OfflineExperimentsConfig> type) {
    type.Mark(ConfigRootAttribute{"offlineExperiments"});
}
DESCRIBED_TYPE(OfflineExperimentsConfig, "Tarrowby.OfflineExperimentsConfig")
DESCRIBED_TYPE(ConfigRootHandler<OfflineExperimentsConfig>, "Tarrowby.OfflineExperimentsConfigHandler")

void OfflineExperimentsRemovalConfig::Describe(TypeDescription<OfflineExperimentsRemovalConfig> type) {
    type.Mark(ConfigRootAttribute{"offlineExperimentsRemoval"});
}
DESCRIBED_TYPE(OfflineExperimentsRemovalConfig, "Tarrowby.OfflineExperimentsRemovalConfig")
DESCRIBED_TYPE(ConfigRootHandler<OfflineExperimentsRemovalConfig>, "Tarrowby.OfflineExperimentsRemovalConfigHandler")

}
