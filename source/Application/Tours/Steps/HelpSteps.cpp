/*
 * Adds three checks to the words of a tour. Each measures something in the running game, either
 * the pieces on the stage or the speed of time, and compares it with the NUMBER in the step. A
 * mismatch comes back as an objection that names the measured value, so a failed tour tells what
 * was there instead.
 */
#include "Application/Tours/Tour.h"
#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Stage.h"
#include "MatchGame/Presentation/Views/BlockView.h"

namespace Tarrowby {

namespace {

// Checks how many pieces blink. A piece that is drawn in layers counts only once.
Objection PiecesBlink(Tour &, const TourArguments &with) {
    const auto blink = ContentLoader::Current().Load<Norvex::AnimatorViewParameter>("board/views/triggers/Blink");
    int32_t count = 0;
    // The search through the parents starts at the view itself, so a size of 1 means that no other
    // BlockView lies above it. Three nested layers give 1, 2 and 3, and only the outermost can
    // count.
    for (MatchGame::BlockView *view : Stage::Current().FindComponents<MatchGame::BlockView>())
        count += view->GetComponentsInParent<MatchGame::BlockView>().size() == 1 && view->IsAnimationActive(*blink);
    return Unless(count == with.Number(0), Format("{0} pieces blink", count));
}

// Counts the views with a direct child of this name, which an instantiated copy of "Sparkles"
// bears. Nested views are not left out here, unlike in PiecesBlink.
Objection PiecesSparkle(Tour &, const TourArguments &with) {
    int32_t count = 0;
    for (const MatchGame::BlockView *view : Stage::Current().FindComponents<MatchGame::BlockView>())
        count += view->GetTransform()->Find("Sparkles(Clone)") != nullptr;
    return Unless(count == with.Number(0), Format("{0} pieces sparkle", count));
}

Objection TimeRunsAt(Tour &, const TourArguments &with) {
    // Rounds, since a float scale just below the wanted one would otherwise be cut to the percent
    // beneath it. A scale of 1.5 gives 150.
    const auto percent = int32_t(std::lround(FrameTime::Scale() * 100));
    return Unless(percent == with.Number(0), Format("It runs at {0} percent", percent));
}

const TourVocabulary helpWords("Help in play", {},
                               {{"NUMBER pieces blink", "as a hint", PiecesBlink},
                                {"NUMBER pieces sparkle", "they would make a combo", PiecesSparkle},
                                {"time runs at NUMBER percent", "long turns go faster", TimeRunsAt}});

}

}
