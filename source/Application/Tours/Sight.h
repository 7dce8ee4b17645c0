#pragma once

#include "Application/Tours/TourVocabulary.h"
#include "Foundation/Geometry.h"

namespace Hostside {
class SceneObject;
}

// What a player would see on the screen, and where a finger could go. Objects are named like this:
//     PreLevel/Accept         the object Accept, somewhere below PreLevel
//     PreLevel/"Play"         the label there that shows this text
//     PreLevel/the text play  the label there that shows the text with the key "play"
//     Row[2]                  the second one, if several objects or labels fit
namespace Tarrowby::Sight {

// The objects of this name that are switched on, not faded out and on the screen, in the order of the hierarchy.
std::vector<Hostside::SceneObject *> FindShown(std::string_view name);
// Why nothing of that name is shown; empty where something is.
Objection WhyNotShown(std::string_view name);
// The texts of all shown labels on the object and below it, without tags.
std::vector<std::string> TextsOf(const Hostside::SceneObject &object);
std::string PathOf(const Hostside::SceneObject &object);

struct Aim {
    // In pixels; nullopt if there is no such place.
    std::optional<Vector2> point;
    // Why a finger would not reach the place; empty if it would.
    Objection obstacle;
};
// A place is an object, a cell of the board ("cell 3,4"), or a point in percent of the screen ("50%,90%"). Cells and
// points count from the bottom left.
Aim AimAt(std::string_view place);
Aim AimAt(Hostside::SceneObject &object);
Aim AimAtCell(const Vector2Int &cell);
// Reads "3,4" or "50%,-20%"; another character may stand between the numbers.
Vector2 ReadPair(std::string_view text, char between = ',');

// Names every shown text that leaves its rectangle or is cut off without an ellipsis.
Objection FindOverflows();
// Names every shown text that is covered by another text or a button. Texts behind a popup don't count.
Objection FindCoveredTexts();
// Names faults below an object, even where it is scrolled out of sight: texts that overflow, texts that end in an
// ellipsis unless the tour has typed them, and texts under 28 and buttons under 96 canvas units.
Objection FindLayoutFaults(const Hostside::SceneObject &top, const Dictionary &typed);
// The popup of the game or of a campaign, or null.
Hostside::SceneObject *PopupOnTop();
// The state of the game's flow; empty before there is one.
std::string FlowState();
// The flow's state, every text and every button, one to a line.
std::string DescribeScreen();

}
