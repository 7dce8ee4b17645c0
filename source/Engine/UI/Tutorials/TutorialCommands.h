/*
 * Declares commands that are plain data plus a Run function. Designers' values arrive through the
 * fields that Describe lists, and Run is private, so callers go through
 * BaseTutorialCommand::Execute, which makes sure that a manager and an event service exist. Run
 * changes no fields, so one asset can serve in several steps.
 */
#pragma once

#include "Engine/UI/Tutorials/TutorialDefinition.h"
#include "Engine/UI/Tutorials/TutorialPopupData.h"

// Commands that every game can use. Each sends the event that it is named after.
namespace Norvex {

class ShowComponentTutorialCommand final : public BaseTutorialCommand {
public:
    static void Describe(TypeDescription<ShowComponentTutorialCommand> type);

private:
    void Run(const Call &call) override;

    ComponentDataId portraitComponentId;
    // Sent as it is in landscape, even if it is unset: there is no fallback to the portrait id.
    ComponentDataId landscapeComponentId;
    // Optional. If null, the component is activated without a trigger being applied to its
    // animator.
    Ref<AnimatorViewParameter> animTrigger;
};

class HideComponentTutorialCommand final : public BaseTutorialCommand {
public:
    static void Describe(TypeDescription<HideComponentTutorialCommand> type);

private:
    void Run(const Call &call) override;

    ComponentDataId portraitComponentId;
    ComponentDataId landscapeComponentId;
};

class ShowPopupTutorialCommand final : public BaseTutorialCommand {
public:
    static void Describe(TypeDescription<ShowPopupTutorialCommand> type);

private:
    void Run(const Call &call) override;

    TutorialPopupData portrait;
    TutorialPopupData landscape;
    // The same for both orientations.
    ComponentDataId parentComponent;
};

class HidePopupTutorialCommand final : public BaseTutorialCommand {
public:
    static void Describe(TypeDescription<HidePopupTutorialCommand> type);

private:
    void Run(const Call &call) override;
};

class HideOverlayTutorialCommand final : public BaseTutorialCommand {
public:
    static void Describe(TypeDescription<HideOverlayTutorialCommand> type);

private:
    void Run(const Call &call) override;
};

class ShowTutorialBoardHintCommand final : public BaseTutorialCommand {
public:
    static void Describe(TypeDescription<ShowTutorialBoardHintCommand> type);

private:
    void Run(const Call &call) override;

    std::vector<Vector2Int> tileGridKeys;
};

}
