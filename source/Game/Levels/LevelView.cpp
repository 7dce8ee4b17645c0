#include "Game/Levels/LevelView.h"

#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/GoalViews.h"

#include "Engine/UI/TextWidgets.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/TweenSequence.h"

namespace Tarrowby {

// CounterLabel

void CounterLabel::UpdateFromTarget(Norvex::Observable &observable) {
    const int32_t value = static_cast<Norvex::TweenedValueModel &>(observable).GetUIValue();
    if (value == shown)
        return;
    shown = value;
    text->SetText(Format("{0:N0}", value));
    Transform *place = text->GetTransform();
    KillTweens(place);
    place->SetLocalScale(Vector3::One * 1.15f);
    TweenSequence().Append(TweenStep::Scale(place, Vector3::One, 0.18f).SetEase(EaseKind::OutQuad));
}

// LevelEndCard

void LevelEndCard::Show(const Result &result, Action whenClosed) {
    onClose = std::move(whenClosed);
    title->SetText(result.isWon ? "Delicious!" : "Out of moves");
    message->SetText(result.isWon ? Format("{0:N0} points", result.score) : "So close! The oven is still warm.");
    caption->SetText(result.isWon ? "Next" : "Try again");
    Host()->SetActive(true);
    button->Clicked.Add(Delegate(this, &LevelEndCard::Close));

    card->SetLocalScale(Vector3::One * 0.5f);
    TweenSequence show;
    show.Append(TweenStep::Scale(card.Get(), Vector3::One, 0.25f).SetEase(EaseKind::OutBack));
    for (int32_t i = 0; i < result.stars && i < static_cast<int32_t>(stars.size()); ++i) {
        Image *star = stars[i].Get();
        show.AppendCallback(Action(star, [star, sprite = starOn] { star->SetSprite(sprite.Get()); }))
            .Append(TweenStep::Punch(star->GetTransform(), "scale", Vector3::One * 0.35f, 0.25f, 2, 0.3f));
    }
}

void LevelEndCard::Close() {
    button->SetInteractable(false);
    TweenSequence()
        .Append(TweenStep::Scale(card.Get(), Vector3::One * 0.5f, 0.15f).SetEase(EaseKind::InBack))
        .AppendCallback(std::exchange(onClose, {}));
}

// LevelView

void LevelView::Show(MatchGame::BoardController &board, int32_t level, Norvex::TweenedValueModel &movesLeft,
                     Norvex::TweenedValueModel &points) {
    board.MountBoardView(*boardParent);
    const MatchGame::BoardView &view = board.View();
    fitter->SetBounds({view.WorldCenterPosition(), view.Size() / 2});
    levelNumber->SetText(Format("Level {0}", level));
    moves->SetTarget(&movesLeft);
    score->SetTarget(&points);
    board.blockGoalViewSets.push_back(goals);
    CenterGoals(board.GetSimulator().GetBlockGoalSet());
}

void LevelView::CenterGoals(const MatchGame::BlockGoalSet *goalSet) {
    const std::vector<MatchGame::IGoalView *> places = goals->GoalViews();
    const size_t count = std::min(places.size(), goalSet ? goalSet->Goals().size() : 0);
    if (count == 0)
        return;
    const auto *last = dynamic_cast<Component *>(places[count - 1]);
    Transform *row = goals->GetTransform();
    const Vector3 place = row->LocalPosition();
    row->SetLocalPosition({-last->GetTransform()->LocalPosition().x * row->LocalScale().x / 2, place.y, place.z});
}

void CounterLabel::Describe(TypeDescription<CounterLabel> type) {
    type.Base<Component>().Field<&CounterLabel::text>("text");
}
void LevelEndCard::Describe(TypeDescription<LevelEndCard> type) {
    type.Base<Component>()
        .Field<&LevelEndCard::card>("card")
        .Field<&LevelEndCard::title>("title")
        .Field<&LevelEndCard::message>("message")
        .Field<&LevelEndCard::caption>("caption")
        .Field<&LevelEndCard::button>("button")
        .Field<&LevelEndCard::stars>("stars")
        .Field<&LevelEndCard::starOn>("starOn");
}
void LevelView::Describe(TypeDescription<LevelView> type) {
    type.Base<Component>()
        .Field<&LevelView::boardParent>("boardParent")
        .Field<&LevelView::fitter>("fitter")
        .Field<&LevelView::levelNumber>("levelNumber")
        .Field<&LevelView::moves>("moves")
        .Field<&LevelView::score>("score")
        .Field<&LevelView::goals>("goals")
        .Field<&LevelView::endCard>("endCard");
}
DESCRIBED_TYPE(CounterLabel, "Tarrowby.CounterLabel")
DESCRIBED_TYPE(LevelEndCard, "Tarrowby.LevelEndCard")
DESCRIBED_TYPE(LevelView, "Tarrowby.LevelView")

}
