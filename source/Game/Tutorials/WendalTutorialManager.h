#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/UI/Tutorials/BaseTutorialManager.h"

namespace Tarrowby {

class User;

// The game's tutorials: those of the first set whose validator holds, while "game.tutorialEnabled" is on. The player's
// state says which of them are done, and every step is reported.
class WendalTutorialManager final : public Norvex::BaseTutorialManager {
public:
    struct Config {
        std::vector<TutorialManagerData> tutorialManagerDatas;
    };

    WendalTutorialManager(const Config &config, User &user);

    // Chooses the set of tutorials again. If no validator holds, it stays the same.
    void SetValidatedData();
    // Tutorials that are tied to this level or an earlier one count as done.
    void SetLastCompletedTutorialLevel(int32_t lastCompletedLevel);
    bool HasCompleted(const std::string &tutorialId) const override;

    // The running tutorial's trackingId * 100 + its step, for analytics; -1 if none runs.
    int32_t TrackingId() const;
    std::string TrackingType() const;

    static void Describe(TypeDescription<WendalTutorialManager> type);

private:
    bool IsEnabled() const override;
    bool MayBegin() const override;
    void MarkCompleted(const std::string &tutorialId) override;
    void DoStepAnalytics() override;

    void ChooseAnewBetweenLevels();

    User &user;
    const std::vector<TutorialManagerData> installerData;
};

class TutorialManagerInstaller final
    : public Norvex::AbstractServiceInstaller<Norvex::ITutorialManager, WendalTutorialManager> {
public:
    static void Describe(TypeDescription<TutorialManagerInstaller> type);

private:
    void SetConfigurationObject() override;

    std::vector<Norvex::BaseTutorialManager::TutorialManagerData> tutorialManagerDatas;
};

}
