#pragma once

#include "Game/UI/PopupConfigs.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/UI/Tutorials/TutorialDefinition.h"

// The commands by which tutorial steps change the game. A command that finds nothing to change just lets the step go
// on.
namespace Tarrowby {

// Turns the board's input on. ExitPlayGameBehaviourTutorialCommand turns it off.
class EnterPlayGameBehaviourTutorialCommand final : public Norvex::BaseTutorialCommand {
public:
    static void Describe(TypeDescription<EnterPlayGameBehaviourTutorialCommand> type);

private:
    void Run(const Call &call) override;
};
class ExitPlayGameBehaviourTutorialCommand final : public Norvex::BaseTutorialCommand {
public:
    static void Describe(TypeDescription<ExitPlayGameBehaviourTutorialCommand> type);

private:
    void Run(const Call &call) override;
};

// Gives boosters, without a popup. They are not given again when the step is refreshed because the window has changed
// its shape.
class AddBoostersTutorialCommand final : public Norvex::BaseTutorialCommand, public Norvex::IRewardSource {
public:
    std::optional<std::string> Id() const override { return {}; }
    std::optional<std::string> DisplayName() const override { return {}; }
    std::string Context() const override { return "Free"; }

    static void Describe(TypeDescription<AddBoostersTutorialCommand> type);

private:
    void Run(const Call &call) override;
    int32_t CountEarlierGifts(const Norvex::TutorialDefinition &tutorial) const;
    // Notes that this tutorial gives the boosters. Returns false if it has given them before.
    bool MarkPaid(const Norvex::TutorialDefinition *tutorial) const;
    void Grant(Norvex::IRewardService &rewards, Norvex::EventService &events);

    std::string boosterName;
    int32_t amount = 0;
    bool isGiven = false;
};

// Makes a booster free until the level is left.
class EnableUnlimitedBoosterTutorialCommand final : public Norvex::BaseTutorialCommand {
public:
    static void Describe(TypeDescription<EnableUnlimitedBoosterTutorialCommand> type);

private:
    void Run(const Call &call) override;

    std::string boosterName;
};

class IslandCanvasScrollToPageCommand final : public Norvex::BaseTutorialCommand {
public:
    static void Describe(TypeDescription<IslandCanvasScrollToPageCommand> type);

private:
    void Run(const Call &call) override;

    std::string pageId;
};

class BlockPowerInputTutorialCommand final : public Norvex::BaseTutorialCommand {
public:
    static void Describe(TypeDescription<BlockPowerInputTutorialCommand> type);

private:
    void Run(const Call &call) override;

    bool block = false;
};

class SetPetChargingModuleTutorialCommand final : public Norvex::BaseTutorialCommand {
public:
    static void Describe(TypeDescription<SetPetChargingModuleTutorialCommand> type);

private:
    void Run(const Call &call) override;

    Ref<DataAsset> petDefinition;
    // A count or, with usePercent, a part of the full charge from 0 to 1.
    float value = 0;
    bool usePercent = false;
    bool updateViews = false;
};

// Opens a popup and doesn't wait for it, like the next two commands.
class ShowGenericPopupTutorialCommand final : public Norvex::BaseTutorialCommand {
public:
    static void Describe(TypeDescription<ShowGenericPopupTutorialCommand> type);

private:
    void Run(const Call &call) override;

    Ref<ScriptablePopupConfig<>> popupConfig;
};

// Opens the popup only while the pet's power is on the board.
class ShowPetPopupTutorialCommand final : public Norvex::BaseTutorialCommand {
public:
    enum class PetPopupType : int32_t { Board, Charged };

    static void Describe(TypeDescription<ShowPetPopupTutorialCommand> type);

private:
    void Run(const Call &call) override;

    Ref<DataAsset> petDefinition;
    PetPopupType type = PetPopupType::Board;
};

// Shows the popup about the piece that is next to be explained.
class ShowModPieceGameplayPopupTutorialCommand final : public Norvex::BaseTutorialCommand {
public:
    static void Describe(TypeDescription<ShowModPieceGameplayPopupTutorialCommand> type);

private:
    void Run(const Call &call) override;
};

}
