#pragma once

#include "Game/Configuration/Tuning/TuningRoot.h"

#include "MatchGame/Levels/LevelTuning.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

class ILevelProgressionManager;
class INewMechanicsRevealQuestModel;
class User;

// Compares the player with the conditions of tuning entries in the configuration, to find those that are meant for him.
class TunedPlayer {
public:
    TunedPlayer();

    bool IsInRainbowRun() const;
    // Whether the player's payer type and lifetime spending fit the entry. lapsedPayerDays says after how many days a
    // payer counts as lapsed.
    bool IsPayerOf(const TuningEntry &entry, std::optional<int32_t> lapsedPayerDays = {}) const;
    // Whether the level lies in the entry's range. In the rainbow run, only the entry's rainbowRunEnabled counts.
    bool IsInRangeOf(const LevelRangeTuningEntry &entry, int32_t levelId) const;
    // Whether the entry leaves out this level because it is near the end of the map: a negative maxLevel leaves out so
    // many levels there.
    bool IsTooCloseToTheEnd(const LevelRangeTuningEntry &entry, int32_t levelId) const;
    // Whether the portal with this key is open in the player's world: an event opens it after some wins. True for an
    // empty key, and for TuningEntry::PORTAL_CLOSED while no portal is open.
    bool IsAtPortal(std::string_view openPortalKey) const;
    // The open portal of the event for new mechanics, whatever world the player is in; null while it is closed.
    static const INewMechanicsRevealQuestModel *OpenPortal();

    User &user;
    ILevelProgressionManager &progression;

private:
    std::string CurrentPortalKey() const;
};

// The base of the adapters that take their tuning from one configuration root: from the first entry that is meant for
// the player.
template <typename Root>
class RootTuningAdapter : public MatchGame::AbstractLevelTuningAdapter {
public:
    using Entry = typename Root::Entry;

    bool Enabled() const override { return enabled && config && config->Enabled(); }

protected:
    // The first entry that `admits` accepts. Null if there is none, or if the adapter is off.
    template <typename Predicate>
    const Entry *FirstEntry(Predicate admits) const {
        if (!Enabled())
            return nullptr;
        const auto found =
            std::ranges::find_if(config->configSet, [&](const Entry &entry) { return entry.enabled && admits(entry); });
        return found != config->configSet.end() ? &*found : nullptr;
    }

    TunedPlayer player;

private:
    const Root *config = Norvex::Services::Config()->Get<Root>();
};

// The asset of an adapter that has no settings.
template <typename Adapter>
class TuningAdapterDefinitionOf final : public MatchGame::LevelTuningAdapterDefinition {
public:
    std::unique_ptr<MatchGame::ILevelTuningAdapter> CreateAdapter() const override {
        return std::make_unique<Adapter>();
    }
    static void Describe(TypeDescription<TuningAdapterDefinitionOf> type) {
        type.template Base<LevelTuningAdapterDefinition>();
    }
};

}
