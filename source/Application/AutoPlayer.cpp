/*
 * Plays the game from outside in small steps, one call a frame: it posts touches, presses the
 * buttons of popups and saves screenshots. Continue leaves early whenever something is still under
 * way. What it waits for lies in the planned pictures, the finger's goal and the booster's
 * targets, which one frame sets and a later one uses up. The handlers for the board's commands and
 * the booster event do nothing but plan pictures.
 */
#include "Application/AutoPlayer.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Files.h"
#include "Game/Boosters/PreGameBoosterButton.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Hud/InLevelBoosterButton.h"
#include "Game/Levels/LevelManager.h"
#include "Game/UI/CanvasViewType.h"
#include "Hostside/Drawing/Texture.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Window/Input.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Presentation/BoardController.h"

#include <filesystem>

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;

AutoPlayer::AutoPlayer(std::string pictureFolder, int32_t seed)
    : pictureFolder(std::move(pictureFolder)), seed(seed), player(LevelPlayer::Greedy, seed) {
    // The parameter of the same name has been moved from, so only the member still holds the
    // folder.
    if (!this->pictureFolder.empty())
        std::filesystem::create_directories(this->pictureFolder);
}

bool AutoPlayer::Continue() {
    // Comes first, so a picture planned further down is taken in the next call at the earliest.
    TakePictures();
    const auto *popups = Services::Container().ResolveOpt<Norvex::IPopupService>();
    if (Norvex::AbstractPopup *popup = popups ? popups->CurrentPopup() : nullptr)
        return popup->Hiding() || Answer(*popup);
    auto *levels = dynamic_cast<LevelManager *>(Services::Container().ResolveOpt<ILevelManager>());
    if (!levels)
        return true;
    if (!levels->GetBoardController()) {
        // Written on each frame until there is a board, so that the seed is in place before the
        // board is.
        levels->currentLevelSeed = seed;
        return true;
    }
    if (!board)
        WatchLevel(*levels->GetBoardController()->CurrentBoard());
    // Where a finger comes down counts in the frame of its own.
    if (fingerGoesTo && !Hostside::Input::Touches().empty())
        Hostside::Input::PostTouch(TouchPhase::Ended, *std::exchange(fingerGoesTo, {}));

    // Either the finger has yet to lift or its touch is still listed. A new touch now would
    // overwrite where the last one goes.
    if (fingerGoesTo || !Hostside::Input::Touches().empty())
        return true;
    const int32_t state = Norvex::ServiceRef<InputControllerService>()->InputController().InputState();
    // Relies on the order of the enum: states from PASTRY_BAG on count as waiting for a target.
    // One cell goes out at a time, so a second one has to wait for a later frame.
    if (state >= InputState::PASTRY_BAG && !boosterTargets.empty()) {
        Touch(boosterTargets.front(), boosterTargets.front());
        boosterTargets.pop_front();
    }
    if (state != InputState::SWAP)
        return true;
    // The popup leaves its shade for a moment.
    PlanPicture("start", 20);
    // Holds back the first turn until the start is on a picture. ArmBooster counts the turns, so
    // this waits no more after the first; without a folder nothing is planned and it doesn't wait
    // at all.
    if (turns == 0 && !planned.empty())
        return true;
    if (ArmBooster())
        return true;
    if (const auto move = player.ChooseMove(board->GetSimulator()))
        Touch((*move)[0], (*move)[1]);
    return true;
}

bool AutoPlayer::Answer(Norvex::AbstractPopup &popup) {
    if (popup.Config()->type != CanvasViewType::PRE_LEVEL) {
        constexpr int untilStarsRest = 100;
        // On frame 100 the picture is planned and the answer is still true. Call 101 takes it
        // before it gets here, and then returns false.
        if (++framesAfterEnd == untilStarsRest)
            PlanPicture("end", 0);
        return framesAfterEnd <= untilStarsRest;
    }
    if (!std::exchange(hasChosenBoosters, true)) {
        for (const PreGameBoosterButton *booster : popup.GetComponentsInChildren<PreGameBoosterButton>()) {
            if (const auto button = booster->GetComponent<Button>(); button->IsInteractable())
                button->Click();
        }
        PlanPicture("choice", 20);
    }
    // The popup has to stay until its picture is taken. Without a folder it is accepted in the
    // same call.
    if (planned.empty())
        popup.Affirmative();
    return true;
}

bool AutoPlayer::ArmBooster() {
    constexpr int turnsBetween = 3;
    // Turns 3, 6, 9 and so on may arm a booster; the others go straight to a move.
    if (++turns % turnsBetween != 0)
        return false;
    const AbstractLevelDefinition *level = Norvex::ServiceRef<ILevelManager>()->LoadedLevel();
    for (InLevelBoosterButton *button : Stage::Current().FindComponents<InLevelBoosterButton>()) {
        // The other layout of the screen has a button for it, too.
        const std::string &booster = button->BoosterName();
        // The name is noted before the click, so a booster that fails to arm is not tried again.
        if (!level->IsBoosterAllowedInLevel(booster) || !armedBoosters.insert(booster).second)
            continue;
        button->OnClicked();
        // The mitt wants two pieces, the others one.
        Blocks blocks;
        board->Board().GetBlocksWithBoolProperty(Properties::Key::Movable, true, blocks);
        // Of 9 pieces these are the ones at index 4 and 8. The assignment also drops a cell that
        // the last booster left over.
        boosterTargets = {blocks[blocks.size() / 2]->GridKey(), blocks.back()->GridKey()};
        // When false, Continue makes an ordinary move in the same turn.
        return button->IsArmed();
    }
    return false;
}

void AutoPlayer::WatchLevel(BoardController &newBoard) {
    board = &newBoard;
    Services::Event()->AddEventHandler<BoosterUseStartEvent>(this, &AutoPlayer::OnBoosterUse);
    board->Commands().Subscribe<MatchedBlocks>(
        Delegate<void(MatchedBlocks &)>(this, [this](MatchedBlocks &) { PlanPicture("match", 5); }));
    board->Commands().Subscribe<Cascade>(Delegate<void(Cascade &)>(this, [this](Cascade &cascade) {
        if (cascade.cascadesCount > 1)
            PlanPicture("cascade", 5);
    }));
}

void AutoPlayer::Touch(const Vector2Int &from, const Vector2Int &to) {
    const auto pointOf = [this](const Vector2Int &cell) {
        return Norvex::ICameraService::Main()->WorldToScreenPoint(board->View().GetWorldPosition({cell, 0})).XY();
    };
    Hostside::Input::PostTouch(TouchPhase::Began, pointOf(from));
    // Kept for Continue, which posts the lift once the touch is listed. The same cell twice makes
    // a tap.
    fingerGoesTo = pointOf(to);
}

void AutoPlayer::PlanPicture(const std::string &name, int inFrames) {
    // The name counts as taken from the planning on, so later matches or cascades plan nothing.
    if (!pictureFolder.empty() && taken.insert(name).second)
        planned.emplace_back(inFrames, name);
}

bool AutoPlayer::IsPictureDue() const {
    return std::ranges::any_of(planned, [](const auto &picture) { return picture.first <= 0; });
}

void AutoPlayer::TakePictures() {
    std::erase_if(planned, [this](std::pair<int, std::string> &picture) {
        // Compares first, then counts down: a picture planned with 5 passes five calls and is
        // taken in the sixth.
        if (picture.first-- > 0)
            return false;
        WriteFile(std::filesystem::path(pictureFolder) / (picture.second + ".png"),
                  Texture2D::OfScreen()->EncodeToPng());
        return true;
    });
}

}
