#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Game/Boosters/ISuggestedBoosterManager.h"

namespace Tarrowby {

class ILevelDataPayload;
class SuggestedBoosterConfig;
class User;
struct BoosterSuggested;
struct BoosterUseStartEvent;
struct PreGameBoosterUseStartEvent;
struct SuggestedBoosterData;

// What has to be known about one type of boosters to suggest one of them.
class IBoosterTypeAdapter {
public:
    virtual ~IBoosterTypeAdapter() = default;

    virtual std::string_view BoosterType() const = 0;
    virtual bool DoesLevelHaveBooster(const std::string &name) const = 0;
    virtual bool DoesUserHaveBooster(const std::string &name) const = 0;
    virtual bool ShouldUseBooster(const std::string &name,
                                  const ISuggestedBoosterManager::Parameters &parameters) const = 0;
};

class BoosterTypeAdapterDefinition : public DataAsset {
public:
    virtual std::unique_ptr<IBoosterTypeAdapter> CreateAdapter() const = 0;
    static void Describe(TypeDescription<BoosterTypeAdapterDefinition> type);
};

// Suggests the first of the configured boosters for the level's game mode that the level offers and that would be of
// use now.
class SuggestedBoosterManager final : public ISuggestedBoosterManager, public Target {
public:
    struct SuggestedBoosterManagerData {
        std::vector<Ref<BoosterTypeAdapterDefinition>> adapterDefinitions;
        static void Describe(TypeDescription<SuggestedBoosterManagerData> type);
    };

    // The modes: any booster; only an owned one; an owned one, or else any.
    static constexpr std::string_view MODE_ALL_BOOSTERS = "all_boosters";
    static constexpr std::string_view MODE_INVENTORY_ONLY = "inventory_only";
    static constexpr std::string_view MODE_INVENTORY_FIRST = "inventory_first";
    static constexpr std::string_view TRIGGER_MOVES_LEFT = "movesLeft";

    SuggestedBoosterManager(const SuggestedBoosterManagerData &data, User &user, ILevelDataPayload &levelDataPayload);

    std::string GetSuggestedBooster(std::string_view type, const Parameters &parameters) override;
    void ClearSuggestedBoosters() override;
    const Counts &BoostersSuggested() const override { return roundBoostersSuggested; }
    const Counts &BoostersUsed() const override { return roundBoostersSuggestionsUsed; }

    static void Describe(TypeDescription<SuggestedBoosterManager> type);

private:
    void InitializeAdapters();
    // Whether the player has come far enough, and few enough moves are left.
    bool IsDue(const SuggestedBoosterData &entry) const;

    void OnBoosterSuggested(BoosterSuggested &event);
    void OnBoosterUsed(BoosterUseStartEvent &event);
    void OnPreGameBoosterUsed(PreGameBoosterUseStartEvent &event);

    const SuggestedBoosterManagerData data;
    User &user;
    ILevelDataPayload &levelDataPayload;
    // Both are set when the app is initialised.
    const SuggestedBoosterConfig *config = nullptr;
    std::vector<std::unique_ptr<IBoosterTypeAdapter>> adapters;

    Counts roundBoostersSuggested;
    Counts roundBoostersSuggestionsUsed;
    std::string lastSuggestion;
};

class SuggestedBoosterManagerInstaller final
    : public Norvex::AbstractServiceInstaller<ISuggestedBoosterManager, SuggestedBoosterManager> {
public:
    static void Describe(TypeDescription<SuggestedBoosterManagerInstaller> type);

protected:
    void SetConfigurationObject() override;

private:
    SuggestedBoosterManager::SuggestedBoosterManagerData suggestedBoosterManagerData;
};

}
