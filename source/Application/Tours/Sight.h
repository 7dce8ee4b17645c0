#pragma once

#include "Application/Tours/TourVocabulary.h"
#include "Foundation/Geometry.h"

namespace Hostside {
class SceneObject;
}

// What a player would see on the screen, and where a finger could go.
//
// An object is named by itself and by as many of those above it as tell it from others: Spoon, PreLevel/Accept. A text
// in quotes is the label that shows it: PreLevel/"Play", or by its key PreLevel/the text play. [2] at the end takes the
// second of all that fit.
namespace Tarrowby::Sight {

// Those that are switched on, not faded out and on the screen, in the order of the hierarchy.
std::vector<Hostside::SceneObject *> FindShown(std::string_view name);
// Why nothing of that name is shown; empty where something is.
Objection WhyNotShown(std::string_view name);
// Of all shown labels on it and below it, without tags.
std::vector<std::string> TextsOf(const Hostside::SceneObject &object);
std::string PathOf(const Hostside::SceneObject &object);

struct Aim {
    // In pixels. None where there is no such place.
    std::optional<Vector2> point;
    // Why a finger would not reach it there.
    Objection obstacle;
};
// A place is an object, a cell of the board ("cell 3,4"), or a point in parts of the screen ("50%,90%"). Both count
// from the bottom left.
Aim AimAt(std::string_view place);
Aim AimAt(Hostside::SceneObject &object);
Aim AimAtCell(const Vector2Int &cell);
// "3,4" or "50%,-20%", with this between the numbers.
Vector2 ReadPair(std::string_view text, char between = ',');

// Names every shown text that leaves its rectangle or is cut off without an ellipsis.
Objection FindOverflows();
// Names every shown text that another text or a button lies on. Behind a popup that is meant to be so.
Objection FindCoveredTexts();
// The overflows below an object, also where it is scrolled away; texts that end in an ellipsis, unless the tour has
// typed them; and texts under 28 and buttons under 96 canvas units.
Objection FindLayoutFaults(const Hostside::SceneObject &top, const Dictionary &typed);
// Of the game or of a campaign. May be none.
Hostside::SceneObject *PopupOnTop();
// The state of the game's flow; empty before there is one.
std::string FlowState();
// That, every text and every button, one to a line.
std::string DescribeScreen();

}
