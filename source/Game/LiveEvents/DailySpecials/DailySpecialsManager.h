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

// Draws the tasks of the older daily specials: before a sub-quest begins, and again where its task can't be read any
// more.
class DailySpecialsManager final : public IDailySpecialsManager, public Target {
public:
    struct Config {
        std::vector<WeakReference> definitions;
        static void Describe(TypeDescription<Config> type);
    };

    explicit DailySpecialsManager(const Config &config);

    // Both may be none.
    DailySpecialsQuestModel *questModel() const;
    DailySpecialsSubQuestModel *GetSubQuestModel(std::string_view id) const;
    BaseDailySpecialsDefinition *GetDefinition(std::string_view name) const override;

    // A task for that difficulty. Where there is none to draw, the old one stays.
    void Generate(const std::string &difficulty);
    // Once a frame.
    void RefreshDefinitions();
    void ValidateDailySpecials();

    // In Unix seconds.
    int64_t LastResetTime() const;
    int64_t NextResetTime() const;
    // That sub-quest has been reset.
    void Reset(const std::string &key);

    static void Describe(TypeDescription<DailySpecialsManager> type);

private:
    bool IsSubQuest(const std::string &id) const;
    void OnBeforeActivated(Norvex::QuestStateBeforeActivated &event);
    void OnReset(Norvex::QuestStateReset &event);

    Norvex::Randomizer random{Norvex::Randomizer::RandomSeed()};
    std::vector<Ref<BaseDailySpecialsDefinition>> definitions;
    bool refreshedThisFrame = false;
    // What it writes itself changes the state that it validates.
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
