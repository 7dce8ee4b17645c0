#pragma once

#include "Game/Configuration/Tuning/TuningRoot.h"

#include "MatchGame/Levels/LevelTuning.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

class ILevelProgressionManager;
class INewMechanicsRevealQuestModel;
class User;

// The player as the entries of the tuning roots see him: decides whom an entry is meant for.
class TunedPlayer {
public:
    TunedPlayer();

    bool IsInRainbowRun() const;
    // Compares payer type and lifetime spending. lapsedPayerDays says after how many days a payer has lapsed.
    bool IsPayerOf(const TuningEntry &entry, std::optional<int32_t> lapsedPayerDays = {}) const;
    // Whether the level lies in the entry's range. For the rainbow run, the entry has only a switch.
    bool IsInRangeOf(const LevelRangeTuningEntry &entry, int32_t levelId) const;
    // Whether the entry leaves out this level at the end of the content: a negative last level leaves out that many
    // levels there.
    bool IsTooCloseToTheEnd(const LevelRangeTuningEntry &entry, int32_t levelId) const;
    // Whether the player is at the entry's portal. An entry that names no portal is for all.
    bool IsAtPortal(std::string_view openPortalKey) const;
    // The open portal of the event for new mechanics, whatever world the player is in; null while it is closed.
    static const INewMechanicsRevealQuestModel *OpenPortal();

    User &user;
    ILevelProgressionManager &progression;

private:
    std::string CurrentPortalKey() const;
};

// The base of the adapters that take the first entry of a root that is meant for the player.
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
