/*
 * Gives tours their steps for the window's size, pictures and a printed description, and the
 * checks of what is on the screen. The steps act on the Tour, while the checks mostly ask Sight
 * and return an Objection, which is empty if the check holds and otherwise says why not.
 * ShowsPicture and SaysText search the shown objects for a match first, and turn to IsShown just
 * to explain a failure.
 */
#include "Application/Tours/Sight.h"
#include "Application/Tours/Tour.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Math.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/SceneObject.h"

#include <algorithm>
#include <cstdio>

namespace Tarrowby {

namespace {

// Resizes the window, and plays two frames, in which the layouts follow.
void ResizeWindow(Tour &tour, const Vector2Int &size) {
    if (size.x < 1 || size.y < 1)
        throw TourFailure("No window is that small");
    tour.Resize(size);
    // The game may end during a frame, so this asks again before the second one. While the game is
    // closed, no frame is played.
    for (int frame = 0; frame < 2 && tour.IsRunning(); ++frame)
        tour.Frame();
}

void TurnWindow(Tour &tour, bool isWide) {
    const Vector2Int size = tour.WindowSize();
    // Swaps the sides only if the window lies the wrong way: 1280x720 becomes 720x1280 for
    // portrait and stays as it is for landscape. A square counts as not wide, but swapping its
    // sides changes nothing.
    ResizeWindow(tour, (size.x > size.y) == isWide ? size : Vector2Int(size.y, size.x));
}

void TakeCheckedPicture(Tour &tour, const TourArguments &with) {
    // The picture comes before the checks, so that it has been taken even if one of them fails the
    // step.
    tour.TakePicture(with.Text(0));
    if (const Objection overflows = Sight::FindOverflows(); !overflows.empty())
        throw TourFailure(overflows);
    if (const Objection covered = tour.SwitchesNothingOff() ? Sight::FindCoveredTexts() : ""; !covered.empty())
        throw TourFailure(covered);
}

Objection IsShown(Tour &, const TourArguments &with) { return Sight::WhyNotShown(with[0]); }

Objection IsMissing(const Tour &tour, std::string_view name) {
    // Without a running game nothing could be found, and the check would hold for the wrong
    // reason.
    if (!tour.IsRunning())
        throw TourFailure("The game is not running");
    const std::vector<SceneObject *> shown = Sight::FindShown(name);
    return shown.empty() ? Objection() : Sight::PathOf(*shown.front()) + " is shown";
}

Objection ShowsPicture(Tour &tour, const TourArguments &with) {
    for (const SceneObject *object : Sight::FindShown(with[0])) {
        const Image *image = object->GetComponent<Image>();
        const auto *shown = image && image->Sprite() ? dynamic_cast<Texture2D *>(image->Sprite()->Texture()) : nullptr;
        // Compares decoded pixels, not names, so a copy of the picture under another name matches
        // too. One matching object is enough; those without an image, a sprite or a Texture2D are
        // passed over.
        if (shown && shown->Pixels() == Texture2D::Decode(ReadFile(Folders::Content() / with.Text(1)))->Pixels())
            return {};
    }
    const Objection hidden = IsShown(tour, with);
    return hidden.empty() ? "It shows something else" : hidden;
}

Objection SaysText(Tour &tour, const TourArguments &with) {
    std::vector<std::string> texts;
    for (const SceneObject *object : Sight::FindShown(with[0]))
        std::ranges::copy(Sight::TextsOf(*object), std::back_inserter(texts));
    // A whole text has to be equal: "Play now" doesn't satisfy "Play". The texts of all shown
    // objects with that name are pooled, so it doesn't matter which of them says it.
    if (std::ranges::count(texts, with.Text(1)) > 0)
        return {};
    const Objection unseen = IsShown(tour, with);
    return unseen.empty() ? Format("{0} says \"{1}\"", with[0], Join("\", \"", texts)) : unseen;
}

Objection IsInFlowState(Tour &, const TourArguments &with) {
    return Unless(Sight::FlowState() == with.Text(0), Format("The flow is in \"{0}\"", Sight::FlowState()));
}

const TourVocabulary screenWords(
    "The screen",
    {{"turn to portrait", "", [](Tour &tour, const TourArguments &) { TurnWindow(tour, false); }},
     {"turn to landscape", "", [](Tour &tour, const TourArguments &) { TurnWindow(tour, true); }},
     {"resize to WIDTHxHEIGHT", "",
      [](Tour &tour, const TourArguments &with) {
          ResizeWindow(tour, Math::RoundToInt(Sight::ReadPair(with[0], 'x')));
      }},
     {"picture NAME", "fails on a text that overflows; --screenshots keeps it", TakeCheckedPicture},
     {"look", "prints every text and button, with its name",
      [](Tour &, const TourArguments &) { std::fputs(Sight::DescribeScreen().c_str(), stdout); }}},
    {{"OBJECT", "it is shown", IsShown},
     {"no OBJECT", "", [](Tour &tour, const TourArguments &with) { return IsMissing(tour, with[0]); }},
     {"no text KEY", "as in \"the text KEY\"",
      [](Tour &tour, const TourArguments &with) { return IsMissing(tour, "the text " + with[0]); }},
     {"OBJECT says TEXT", "a label on it or below it has just this text", SaysText},
     {"OBJECT shows the picture FILE", "its image has the pixels of this file of the content", ShowsPicture},
     {"flow STATE", "the game's flow is in this state", IsInFlowState}});

}

}
