#pragma once

#include "MatchGame/Presentation/BoardController.h"

#include "Engine/UI/Motion/Tweener.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace MatchGame {

// Makes and keeps the tweener that flies views across one board. Designers can set a prototype for it, with the
// intervals between flights. The tweener lives as long as the board's view.
class BoardTweener {
public:
    Norvex::PlaneTweener &On(const BoardController &board) {
        Transform *parent = board.View().GetTransform();
        if (!tweener && prototype)
            tweener = Instantiate(prototype, parent);
        else if (!tweener)
            tweener = SceneObject::New("Tweener", parent)->AddComponent<Norvex::PlaneTweener>();
        return *tweener;
    }

    static void Describe(TypeDescription<BoardTweener> type) { type.Fields<&BoardTweener::prototype>(); }

private:
    Ref<Norvex::PlaneTweener> prototype;
    Ref<Norvex::PlaneTweener> tweener;
};

}
