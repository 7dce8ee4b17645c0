#include "Application/AutoPlayer.h"

#include "Foundation/Files.h"
#include "Game/Levels/LevelManager.h"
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
    : pictureFolder(std::move(pictureFolder)), player(LevelPlayer::Greedy, seed) {
    if (!this->pictureFolder.empty())
        std::filesystem::create_directories(this->pictureFolder);
}

bool AutoPlayer::Continue() {
    const auto *levels = Services::Container().ResolveOpt<ILevelManager>();
    if (!levels || !levels->GetBoardController())
        return true;
    if (!board)
        WatchLevel(*levels->GetBoardController()->CurrentBoard());
    TakePictures();
    // Where a finger comes down counts in the frame of its own.
    if (fingerGoesTo && !Hostside::Input::Touches().empty())
        Hostside::Input::PostTouch(TouchPhase::Ended, *std::exchange(fingerGoesTo, {}));

    if (!Stage::Current().FindComponents<LevelEndCard>().empty()) {
        constexpr int untilCardRests = 150;
        if (++framesAfterEnd == untilCardRests)
            PlanPicture("end", 0);
        return framesAfterEnd <= untilCardRests;
    }
    const auto &input = Services::Container().Resolve<InputControllerService>()->InputController();
    if (input.InputState() != InputState::SWAP || fingerGoesTo || !Hostside::Input::Touches().empty())
        return true;
    PlanPicture("start", 0);
    if (const auto move = player.ChooseMove(board->GetSimulator()))
        Swap(*move);
    return true;
}

void AutoPlayer::WatchLevel(BoardController &newBoard) {
    board = &newBoard;
    board->Commands().Subscribe<MatchedBlocks>(
        Delegate<void(MatchedBlocks &)>(this, [this](MatchedBlocks &) { PlanPicture("match", 5); }));
    board->Commands().Subscribe<Cascade>(Delegate<void(Cascade &)>(this, [this](Cascade &cascade) {
        if (cascade.cascadesCount > 1)
            PlanPicture("cascade", 5);
    }));
}

void AutoPlayer::Swap(const MatchMaker::Move &move) {
    const auto pointOf = [this](const Vector2Int &cell) {
        return Camera::Main()->WorldToScreenPoint(board->View().GetWorldPosition({cell, 0})).XY();
    };
    Hostside::Input::PostTouch(TouchPhase::Began, pointOf(move[0]));
    fingerGoesTo = pointOf(move[1]);
}

void AutoPlayer::PlanPicture(const std::string &name, int inFrames) {
    if (!pictureFolder.empty() && taken.insert(name).second)
        planned.emplace_back(inFrames, name);
}

void AutoPlayer::TakePictures() {
    std::erase_if(planned, [this](std::pair<int, std::string> &picture) {
        if (picture.first-- > 0)
            return false;
        WriteFile(std::filesystem::path(pictureFolder) / (picture.second + ".png"),
                  Texture2D::OfScreen()->EncodeToPng());
        return true;
    });
}

}
