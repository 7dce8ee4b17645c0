#include "Game/Prototypes/Picnic.h"

#include "Game/Events/LoadingEvents.h"
#include "Game/Levels/CameraToBoundsFitter.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Matching/MatchMechanic.h"

namespace Tarrowby {

void Picnic::Describe(TypeDescription<Picnic> type) {
    type.Base<Component>()
        .Fields<&Picnic::boardController, &Picnic::boardState, &Picnic::match, &Picnic::timer, &Picnic::fitter,
                &Picnic::guide, &Picnic::orders, &Picnic::done, &Picnic::late, &Picnic::dispatcher>()
        .Methods<&Picnic::End>()
        .Mark(PuzzleGame::Handlers<&Picnic::TrySwap, &Picnic::EndGuide, &Picnic::Win, &Picnic::OnTimeUp>());
}
DESCRIBED_TYPE(Picnic, "Tarrowby.Picnic")
void PicnicOrderLabel::Describe(TypeDescription<PicnicOrderLabel> type) {
    type.Base<Component>().Fields<&PicnicOrderLabel::goal, &PicnicOrderLabel::label>();
}
DESCRIBED_TYPE(PicnicOrderLabel, "Tarrowby.PicnicOrderLabel")

void Picnic::OnStart() {
    // Since the title the loading screen covers everything.
    Norvex::Services::Event()->Dispatch<GameEventFinishedLoading>();
    try {
        timer->Initialize();
        boardController->Load(*boardState);
        const PuzzleGame::BoardSpace::Bounds &cells = boardController->Simulator().BoardSpace().BoardBounds();
        // Its top row is where new pieces come from.
        const Vector3 size{float(cells.Size().x), float(cells.Size().y - 1), 0};
        fitter->SetBounds({{(size.x - 1) / 2, (size.y - 1) / 2, 0}, size / 2});
    } catch (const std::exception &error) {
        Console::Error(std::string("The picnic is called off: ") + error.what());
        End();
    }
}

void Picnic::TrySwap(const PuzzleGame::DualVector3Int &pair) {
    if (!isResting && !boardController->Simulator().IsBusy())
        match->TrySwap(pair);
}

void Picnic::EndGuide() {
    for (const Ref<SceneObject> &part : guide)
        part->SetActive(false);
}

void Picnic::Rest(SceneObject &lastWords) {
    if (std::exchange(isResting, true))
        return;
    EndGuide();
    orders->SetActive(false);
    lastWords.SetActive(true);
    StartRoutine(EndSoon());
}

Routine Picnic::EndSoon() {
    co_await WaitForSeconds(1.6f);
    End();
}

void Picnic::End() {
    if (!std::exchange(isOver, true))
        dispatcher->OnEnded();
}

void PicnicOrderLabel::OnUpdate() {
    if (const int32_t left = goal->Remaining(); std::exchange(shown, left) != left)
        label->SetText(ToText(left));
}

}
