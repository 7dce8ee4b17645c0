#pragma once

#include "Game/LiveEvents/DailySpecials/DailySpecialsDefinitions.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Launch/AssetInstaller.h"

namespace Norvex {
struct QuestStateBeforeActivated;
struct QuestStateReset;
}

namespace Tarrowby {

class DailySpecialsQuestModel;

// Chooses the tasks of the older daily specials at random: before each sub-quest begins, and again if its task can't be
// read any more.
class DailySpecialsManager final : public IDailySpecialsManager, public Target {
public:
    struct Config {
        std::vector<WeakReference> definitions;
        static void Describe(TypeDescription<Config> type);
    };

    explicit DailySpecialsManager(const Config &config);

    // Both may return null.
    DailySpecialsQuestModel *questModel() const;
    DailySpecialsSubQuestModel *GetSubQuestModel(std::string_view id) const;
    BaseDailySpecialsDefinition *GetDefinition(std::string_view name) const override;

    // Chooses a task for this difficulty. If none is available, the old task stays.
    void Generate(const std::string &difficulty);
    // Does nothing if it has already run in this frame.
    void RefreshDefinitions();
    void ValidateDailySpecials();

    // In Unix seconds.
    int64_t LastResetTime() const;
    int64_t NextResetTime() const;
    // Removes the task of a sub-quest that has been reset.
    void Reset(const std::string &key);

    static void Describe(TypeDescription<DailySpecialsManager> type);

private:
    bool IsSubQuest(const std::string &id) const;
    void OnBeforeActivated(Norvex::QuestStateBeforeActivated &event);
    void OnReset(Norvex::QuestStateReset &event);

    Norvex::Randomizer random{Norvex::Randomizer::RandomSeed()};
    std::vector<Ref<BaseDailySpecialsDefinition>> definitions;
    bool refreshedThisFrame = false;
    // True while validating. That changes the state, which would otherwise validate again.
    bool isValidating = false;
    Norvex::BusHandlers handlers;
};

class DailySpecialsManagerInstaller final
    : public Norvex::AbstractServiceInstaller<IDailySpecialsManager, DailySpecialsManager> {
public:
    static void Describe(TypeDescription<DailySpecialsManagerInstaller> type);

protected:
    void SetConfigurationObject() override;

private:
    DailySpecialsManager::Config config;
};

}
