/*
 * Finds objects in the running game by name or text, tells whether a player could see and touch
 * them, and judges texts and buttons for faults in the layout. A name becomes an ObjectName, which
 * searches a kept list of active objects; WhatHides then drops those out of sight, Narrow picks
 * among the rest, and WhatKeepsFingersFrom casts a touch at the centre. The answers are an Aim,
 * made of a point and an obstacle, or an Objection, and an empty reason means that nothing stands
 * in the way. The kept list holds plain pointers, which are good only until the scenes change.
 */
#include "Application/Tours/Sight.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/CameraReach.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Game/Flow/GameController.h"
#include "GameServices/crm/v3/popup/PopupView.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/PriceTag.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Canvas/Slider.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/SceneChanges.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/ScreenArea.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/IBoardPicture.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include <algorithm>

namespace Tarrowby::Sight {

namespace {

// --- Finding objects by name ---

constexpr std::string_view cloneMark = "(Clone)";

// An object cloned from a clone carries the mark several times, so this removes it until none is
// left.
std::string_view NameOf(const SceneObject &object) {
    std::string_view name = object.Name();
    while (name.ends_with(cloneMark))
        name.remove_suffix(cloneMark.size());
    return name;
}

// Compares the lengths first, since steps ask this of all objects in each frame.
bool IsNamed(const SceneObject &object, std::string_view name) {
    // The mark has 7 characters: "Row(Clone)(Clone)" is 17 long, and 17 - 3 = 14 is a multiple of
    // 7, so the names are compared. If the object's name is the shorter one, the unsigned
    // difference wraps around, and the comparison after it still decides correctly.
    return (object.Name().size() - name.size()) % cloneMark.size() == 0 && NameOf(object) == name;
}

// An entry of the list that ActiveObjects keeps. Parents are given by index, since the list moves
// in memory while it grows.
struct ActiveObject {
    SceneObject *object;
    // The parent's index in the list; only roots have none.
    std::optional<size_t> parent;
    // The object's label, or null; looked up when a step first asks for a text.
    std::optional<Label *> label;
};

void AddActive(const std::vector<Transform *> &siblings, std::optional<size_t> parent, std::vector<ActiveObject> &all) {
    for (const Transform *transform : siblings) {
        // Leaving out an inactive object also leaves out everything below it, so being active
        // itself is enough for each object reached here.
        if (!transform->Host()->IsActiveSelf())
            continue;
        all.push_back({transform->Host(), parent, {}});
        AddActive(transform->Children(), all.size() - 1, all);
    }
}

// Returns all active objects in the order of the hierarchy, parents first. The list is kept until the scenes change,
// since steps look for names in each frame.
std::vector<ActiveObject> &ActiveObjects() {
    static std::vector<ActiveObject> all;
    static uint64_t changes = 0;
    // Stores the new count and compares the old one with it in one go, so the list is built again
    // just once per change.
    if (const uint64_t now = SceneChanges::Count(); std::exchange(changes, now) != now) {
        all.clear();
        for (const std::unique_ptr<Scene> &scene : Stage::Current().Scenes())
            AddActive(scene->Roots(), {}, all);
    }
    // The list can be changed by the caller, because ObjectName stores the labels it has looked up
    // in it.
    return all;
}

const std::string &TextOf(Label &label) { return label.LaidOut().Text(); }

// A name as steps write it: a path such as "Shop/Row[2]", whose last part is an object's name or a
// text that a label shows. The earlier parts are kept as views, so the string given to the
// constructor must outlive this object.
class ObjectName {
public:
    explicit ObjectName(std::string_view name) {
        if (const size_t bracket = name.rfind('['); name.ends_with(']') && bracket != name.npos) {
            // "Row[2]" gives number 2 and the name "Row". With "Row[x]" or "Row[0]" the number is
            // 0, and the brackets stay part of the name.
            number = TryParse<size_t>(name.substr(bracket + 1, name.size() - bracket - 2)).value_or(0);
            name = name.substr(0, number ? bracket : name.size());
        }
        above = SplitOutsideQuotes(name, '/');
        // Must come before back() is used below, which needs at least one part.
        if (above.empty())
            throw TourFailure(Format("{0} names no object", name));
        const TourArguments last({std::string(above.back())});
        isText = last.IsText(0);
        own = last.Text(0);
        above.pop_back();
    }

    // All active objects of this name.
    std::vector<SceneObject *> FindAll() const {
        std::vector<ActiveObject> &all = ActiveObjects();
        // For each object, how many names of the path were found from the root down to it.
        std::vector<uint8_t> passed(all.size());
        // Example for "Shop/Row/Icon": the object Shop gets 1, a Panel in it keeps 1, a Row in the
        // Panel gets 2, and from there on each object below is tested for Icon. So a path may
        // leave out levels between its names.
        std::vector<SceneObject *> found;
        for (size_t i = 0; i < all.size(); ++i) {
            // Fetches a later object into the cache: the objects lie all over the memory, and waiting for them would
            // take longest.
            __builtin_prefetch(&all[std::min(i + 8, all.size() - 1)].object->Name());
            // Parents come first in the list, so the parent's count is already final here.
            passed[i] = all[i].parent ? passed[*all[i].parent] : 0;
            // An object that matches a name of the path isn't tested for the last name as well;
            // only objects below it are.
            if (passed[i] < above.size())
                passed[i] += IsNamed(*all[i].object, above[passed[i]]);
            else if (Fits(all[i]))
                found.push_back(all[i].object);
        }
        return found;
    }

    // Keeps only labels with exactly the wanted text, if there are any. Of the objects that are left, a name such as
    // "Row[2]" keeps only the second.
    void Narrow(std::vector<SceneObject *> &found) const {
        // Needs a label on each object, which Fits has made sure of when a text is wanted. It
        // isn't called otherwise.
        const auto saysMore = [this](SceneObject *object) { return TextOf(*object->GetComponent<Label>()) != own; };
        if (isText && !std::ranges::all_of(found, saysMore))
            std::erase_if(found, saysMore);
        // Numbers count from 1. One beyond the last object finds nothing, instead of falling back
        // to another object.
        if (number > found.size())
            found.clear();
        else if (number > 0)
            found = {found[number - 1]};
    }

private:
    bool Fits(ActiveObject &active) const {
        if (!isText)
            return IsNamed(*active.object, own);
        // An empty optional means not looked up yet, while a null pointer in it means that the
        // object has no label. So objects without labels are asked only once, too.
        if (!active.label)
            active.label = active.object->GetComponent<Label>();
        Label *label = *active.label;
        // Part of the label's text is enough here; Narrow prefers exact matches afterwards.
        return label && label->IsEnabled() && label->Color().a > 0 && Contains(TextOf(*label), own);
    }

    // The names that must be passed on the way down, from the outermost to the innermost.
    std::vector<std::string_view> above;
    std::string own;
    bool isText = false;
    // Which of the found objects is wanted, counted from 1; 0 if the name doesn't say.
    size_t number = 0;
};

// --- Positions and visibility ---

// Returns the area on the screen around these points of the object, which are in world coordinates.
Rect AreaAround(const SceneObject &object, std::span<const Vector3> points) {
    const Canvas *canvas = Canvas::Of(object);
    const Camera *camera = canvas ? canvas->WorldCamera() : nullptr;
    // Objects outside of a canvas, and those on a world canvas without a camera, need the camera
    // that draws their place. For other canvases without a camera, the world coordinates already
    // are pixels of the screen.
    if (!camera && (!canvas || canvas->Mode() == CanvasMode::World))
        camera = Norvex::CameraThatReaches(object.GetTransform()->Position());
    const auto onScreen = [&](const Vector3 &point) {
        return (camera ? camera->WorldToScreenPoint(point) : point).XY();
    };

    // Starts with the first point, so there must be at least one.
    Vector2 low = onScreen(points.front()), high = low;
    for (const Vector3 &each : points) {
        const Vector2 point = onScreen(each);
        low = {std::min(low.x, point.x), std::min(low.y, point.y)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// An object without a RectTransform is a point, so its area has no size.
Rect AreaOf(const SceneObject &object) {
    if (const auto *rectangle = dynamic_cast<const RectTransform *>(object.GetTransform()))
        return AreaAround(object, rectangle->WorldCorners());
    const Vector3 place = object.GetTransform()->Position();
    return AreaAround(object, {&place, 1});
}

// The whole window, even if the game has only a part of it.
Rect WholeScreen() {
    const RectInt window = ScreenArea::Window();
    return {Vector2(window.Position()), Vector2(window.Size())};
}

// Areas that only touch meet as well. An object without a size can therefore still be on the
// screen.
bool Meet(const Rect &a, const Rect &b) {
    return a.x <= b.XMax() && b.x <= a.XMax() && a.y <= b.YMax() && b.y <= a.YMax();
}

// Why an active object isn't seen; empty if it is.
std::string_view WhatHides(const SceneObject &object) {
    const Rect area = AreaOf(object);
    if (!Meet(area, WholeScreen()))
        return "is off the screen";
    if (const Vector3 scale = object.GetTransform()->LossyScale(); scale.x == 0 || scale.y == 0)
        return "is shrunk to nothing";
    // A group that ignores its parents' groups ends the search for faded groups, but canvases and
    // masks further up still count.
    bool asksGroups = true;
    for (const Transform *level = object.GetTransform(); level; level = level->Parent()) {
        if (const auto *canvas = level->GetComponent<Canvas>(); canvas && !canvas->IsEnabled())
            return "is on a canvas that is switched off";
        if (const auto *mask = level->GetComponent<RectMask>();
            mask && mask->IsEnabled() && !Meet(area, AreaOf(*mask->Host())))
            return "is scrolled out of sight";
        // The object's own group counts too, and so do the own canvas and mask above, since the
        // loop begins at the object itself.
        if (const auto *group = level->GetComponent<CanvasGroup>(); asksGroups && group && group->IsEnabled()) {
            if (group->Alpha() < 0.01f)
                return "is faded out";
            asksGroups = !group->IgnoresParentGroups();
        }
    }
    return {};
}

// Whether the area lies wholly within the frames that the object scrolls in.
bool IsInFrame(const SceneObject &object, const Rect &area) {
    for (const Transform *level = object.GetTransform(); level; level = level->Parent()) {
        // Levels without a mask are checked against the whole window, so an area that sticks out
        // of the window fails even if nothing scrolls.
        const auto *mask = level->GetComponent<RectMask>();
        const Rect frame = mask && mask->IsEnabled() ? AreaOf(*mask->Host()) : WholeScreen();
        if (!frame.Contains(area.Min()) || !frame.Contains(area.Max()))
            return false;
    }
    return true;
}

// Keeps the labels that a player can read: switched on, with a text, not fully transparent, and
// not hidden in one of the ways that WhatHides knows.
std::vector<Label *> ShownLabels(std::vector<Label *> labels) {
    std::erase_if(labels, [](Label *label) {
        return !label->IsActiveAndEnabled() || label->Text().empty() || label->Color().a == 0 ||
               !WhatHides(*label->Host()).empty();
    });
    return labels;
}

// --- Touches ---

std::vector<RaycastHit> HitsAt(const Vector2 &point) {
    const EventSystem *system = EventSystem::Current();
    // Without an event system, nothing takes touches, so there are no hits.
    return system ? system->RaycastAll(point) : std::vector<RaycastHit>();
}

bool IsPartOf(const SceneObject &part, const SceneObject &whole) {
    return &part == &whole || part.GetTransform()->IsChildOf(whole.GetTransform());
}

// Returns why a touch wouldn't reach the object; empty if it would. The caption of a button counts as the button.
std::string WhatKeepsFingersFrom(SceneObject &object) {
    // Only the centre is tried, which is also the point that the aims return for a tap.
    const Vector2 point = AreaOf(object).Center();
    if (!WholeScreen().Contains(point))
        return "is off the screen";
    const SceneObject *button = EventSystem::FindHandler<IPointerClickHandler>(&object);
    // A hit counts as the object's own if it lies in the object, or if a click on it would go to
    // the same button. So a tap on a caption works although the button's background takes the
    // touch.
    const auto isOwn = [&](const RaycastHit &hit) {
        return IsPartOf(*hit.object, object) ||
               (button && EventSystem::FindHandler<IPointerClickHandler>(hit.object.Get()) == button);
    };
    const std::vector<RaycastHit> hits = HitsAt(point);
    if (std::ranges::none_of(hits, isOwn))
        return "is not interactable: touches go through it";
    // There is a first hit here, since an empty list has already ended in the reason above.
    if (!isOwn(hits.front()))
        return "is covered by " + PathOf(*hits.front().object);
    // Asks the part that really takes the touch, since a switched-off button may lie between it
    // and the object.
    const Selectable *selectable = hits.front().object->GetComponentInParent<Selectable>();
    if (selectable && !(selectable->IsEnabled() && selectable->IsInteractable()))
        return "is not interactable";
    const PriceTag *price = button ? button->GetComponent<PriceTag>() : nullptr;
    return price && !price->IsMeantAt(point) ? "has a price that nobody can have read yet" : "";
}

std::vector<SceneObject *> ShownOf(std::vector<SceneObject *> found, const ObjectName &wanted) {
    // Hidden objects go before Narrow counts, so "Row[2]" means the second row that is seen, not
    // the second that exists.
    std::erase_if(found, [](SceneObject *object) { return !WhatHides(*object).empty(); });
    wanted.Narrow(found);
    return found;
}

// Gives the reason of the first hidden object. If there is none, as when "Row[5]" is wanted and
// only three rows are shown, it says that there is no such object.
std::string WhyNoneIsShown(const std::vector<SceneObject *> &found, std::string_view name) {
    for (const SceneObject *object : found) {
        if (const std::string_view reason = WhatHides(*object); !reason.empty())
            return Format("{0} {1}", PathOf(*object), reason);
    }
    return Format("There is no {0}", name);
}

// Aims at the one shown object of this name that a finger can reach. Covered objects of the same
// name don't matter as long as exactly one is free; with two free ones, the aim has no point,
// since a tap could mean either.
Aim AimAtObject(std::string_view name) {
    const ObjectName wanted(name);
    const std::vector<SceneObject *> found = wanted.FindAll(), shown = ShownOf(found, wanted);
    if (shown.empty())
        return {{}, WhyNoneIsShown(found, name)};
    std::vector<SceneObject *> free;
    std::string obstacle;
    for (SceneObject *object : shown) {
        obstacle = WhatKeepsFingersFrom(*object);
        if (obstacle.empty())
            free.push_back(object);
    }
    // The obstacle is that of the last object in the loop, so the point and the path are taken
    // from the last one as well.
    if (free.empty())
        return {AreaOf(*shown.back()).Center(), PathOf(*shown.back()) + " " + obstacle};
    if (free.size() > 1)
        return {{}, Format("{0} could be {1} or {2}", name, PathOf(*free[0]), PathOf(*free[1]))};
    return {AreaOf(*free.front()).Center(), {}};
}

// --- Texts ---

// Whether the player has typed this text into a field. Such a text needn't fit, since the field scrolls.
bool IsTyped(const Label &label) {
    // Compares the texts, since a field may hold other labels too, whose text isn't what was
    // typed.
    const auto *field = label.GetComponentInParent<TextField>();
    return field && field->Text() == label.Text();
}

// Whether letters are missing, with or without an ellipsis in their place.
bool IsCutOff(const TextLayout &layout) {
    const std::vector<TextLine> &lines = layout.Lines();
    const std::string_view text = layout.Text();
    for (size_t i = 0; i < lines.size(); ++i) {
        // Looks at the letters between the end of a line and the beginning of the next, or the end
        // of the text. If "Play now" has a single line that ends at 4, " now" is left over and
        // counts as cut off. Spaces or line breaks between two lines don't.
        const size_t end = std::min(lines[i].end, text.size()),
                     next = i + 1 < lines.size() ? lines[i + 1].begin : text.size();
        if (next > end && !Trim(text.substr(end, next - end)).empty())
            return true;
    }
    return false;
}

// Whether the text is too large for its rectangle. The room above and below the letters of a line may stick out.
bool Overflows(Label &label) {
    const TextLayout &layout = label.LaidOut();
    const std::vector<TextLine> &lines = layout.Lines();
    // Texts with an ellipsis are passed over here, since they are meant to be shortened;
    // FindLayoutFaults judges them by itself.
    if (lines.empty() || label.Overflow() == TextOverflow::Ellipsis || IsTyped(label))
        return false;
    const Vector2 room = label.GetRectTransform()->Size();
    // The height reaches from the top of the first line to the bottom of the last, as y grows
    // upwards. A third of the font size may stick out: with size 30 and a room 40 high, up to 50
    // is fine. In width, one unit is tolerated.
    return IsCutOff(layout) || lines.front().area.YMax() - lines.back().area.y > room.y + layout.FontSize() / 3 ||
           std::ranges::any_of(lines, [&](const TextLine &line) { return line.area.width > room.x + 1; });
}

}

// Returns the area of the letters on the screen, without the room above and below them.
static Rect LettersOf(Label &label) {
    std::vector<Vector3> corners;
    for (const TextLine &line : label.LaidOut().Lines()) {
        const float air = line.area.height / 4;
        for (const Vector2 &corner :
             {Vector2(line.area.x, line.area.y + air), Vector2(line.area.XMax(), line.area.YMax() - air)})
            corners.push_back(label.GetTransform()->TransformPoint({corner.x, corner.y, 0}));
    }
    // A label without lines gives an area without a size, which FindCoveredTexts skips; AreaAround
    // couldn't take an empty list.
    return corners.empty() ? Rect() : AreaAround(*label.Host(), corners);
}

// Returns what is seen, whether or not a finger would reach it. AimAt tells the latter.
std::vector<SceneObject *> FindShown(std::string_view name) {
    const ObjectName wanted(name);
    return ShownOf(wanted.FindAll(), wanted);
}

// Narrowing may leave nothing although objects are seen, so this asks the narrowed list and only
// then looks for a reason.
Objection WhyNotShown(std::string_view name) {
    const ObjectName wanted(name);
    const std::vector<SceneObject *> found = wanted.FindAll();
    return ShownOf(found, wanted).empty() ? WhyNoneIsShown(found, name) : Objection();
}

std::vector<std::string> TextsOf(const SceneObject &object) {
    std::vector<std::string> texts;
    for (Label *label : ShownLabels(object.GetComponentsInChildren<Label>()))
        texts.push_back(TextOf(*label));
    return texts;
}

// Builds the path from the root down by asking the parents first. Marks of clones are left out, so
// the names in the path are those that steps use.
std::string PathOf(const SceneObject &object) {
    const Transform *parent = object.GetTransform()->Parent();
    return (parent ? PathOf(*parent->Host()) + "/" : "") + std::string(NameOf(object));
}

// Drops percent signs, so "50%" and "50" read the same. A single number is both the first and the
// last part, hence the check for exactly two parts.
Vector2 ReadPair(std::string_view text, char between) {
    const std::vector<std::string> parts = Split(Replace(text, "%", ""), between);
    const auto x = TryParse<float>(parts.front()), y = TryParse<float>(parts.back());
    if (parts.size() != 2 || !x || !y)
        throw TourFailure(Format("{0} is not two numbers with \"{1}\" between them", text, between));
    return {*x, *y};
}

// Takes a cell of the board, a place in percent of the window, or an object's name, and tests for
// them in this order. In a window of 800x1000 at the origin, 50 and 20 percent give the point
// (400, 200).
Aim AimAt(std::string_view place) {
    if (constexpr std::string_view cell = "cell "; place.starts_with(cell))
        return AimAtCell(Math::RoundToInt(ReadPair(place.substr(cell.size()))));
    if (place.ends_with('%'))
        return {WholeScreen().Position() + ReadPair(place) / 100 * WholeScreen().Size(), {}};
    return AimAtObject(place);
}

// Always gives a point, even with an obstacle, so callers must look at the obstacle before they
// tap.
Aim AimAt(SceneObject &object) {
    // Must ask whether the object is active at all, since WhatHides expects an active one. Names
    // don't need this, as the list holds just active objects.
    std::string reason(object.IsActiveInHierarchy() ? WhatHides(object) : "is switched off");
    if (reason.empty())
        reason = WhatKeepsFingersFrom(object);
    return {AreaOf(object).Center(), reason.empty() ? reason : Format("{0} {1}", PathOf(object), reason)};
}

// Aims at a cell through the board pictures on the stage, for when no level has a board
// controller. The first visible picture that has a point for the cell decides.
static Aim AimAtEditedCell(const Vector2Int &cell) {
    for (const auto *const picture : Stage::Current().FindComponents<MatchGame::IBoardPicture>()) {
        const SceneObject *const host = dynamic_cast<const Component &>(*picture).Host();
        const std::optional<Vector2> point = picture->ScreenPointOf(cell);
        if (!point || !WhatHides(*host).empty())
            continue;
        const std::vector<RaycastHit> hits = HitsAt(*point);
        // The picture itself must be hit first; anything before it, or no hit at all, is an
        // obstacle.
        if (!hits.empty() && hits.front().object == host)
            return {*point, {}};
        return {*point, Format("The cell {0},{1} is covered or out of view", cell.x, cell.y)};
    }
    return {{}, "There is no board"};
}

Aim AimAtCell(const Vector2Int &cell) {
    // The level manager may be missing, or may not have a board controller yet.
    const auto *levels = Norvex::Services::Container().ResolveOpt<MatchGame::ILevelManager>();
    if (!levels || !levels->GetBoardController())
        return AimAtEditedCell(cell);
    const Camera *const camera = Norvex::ICameraService::Main();
    if (!camera)
        return {{}, "The board is about to come"};
    // Goes from the cell to its place in the world, and from there through the main camera to the
    // screen.
    const Vector3 world = levels->GetBoardController()->CurrentBoard()->View().GetWorldPosition({cell, 0});
    const Vector2 point = camera->WorldToScreenPoint(world).XY();
    const std::string name = Format("The cell {0},{1}", cell.x, cell.y);
    if (!WholeScreen().Contains(point))
        return {point, name + " is off the screen"};
    const std::vector<RaycastHit> hits = HitsAt(point);
    // No hit is fine here, unlike for objects found by name. Only something in front that doesn't
    // belong to the level is an obstacle.
    if (!hits.empty() && !IsPartOf(*hits.front().object, *levels->LevelRoot()))
        return {point, name + " is covered by " + PathOf(*hits.front().object)};
    return {point, {}};
}

// Returns one line for each overflowing text on the screen; empty if all fit.
Objection FindOverflows() {
    std::vector<std::string> overflows;
    for (Label *label : ShownLabels(Stage::Current().FindComponents<Label>())) {
        if (Overflows(*label))
            overflows.push_back(Format("The text \"{0}\" overflows {1}", TextOf(*label), PathOf(*label->Host())));
    }
    return Join("\n", overflows);
}

// Finds texts that lie under a button or on another text. If a popup is open, just the texts
// within it are judged. Each text is compared with those before it, so a pair is reported once.
Objection FindCoveredTexts() {
    // Whether the object covers the whole screen, and so only dims what lies behind it.
    const auto isShade = [](const SceneObject &object) {
        const Rect area = AreaOf(object);
        return area.width >= WholeScreen().width && area.height >= WholeScreen().height;
    };
    // A text that has already been judged, kept to compare the later ones with it.
    struct Text {
        Label *label;
        const Canvas *canvas;
        Rect letters;
    };
    std::vector<Text> texts;
    std::vector<std::string> covered;
    const SceneObject *popup = PopupOnTop();
    for (Label *label : ShownLabels(Stage::Current().FindComponents<Label>())) {
        const SceneObject &object = *label->Host();
        const Rect letters = LettersOf(*label);
        // Texts that are partly scrolled out of their frame are skipped, since things at the
        // frame's edge may rightly cover them.
        if (letters.width <= 0 || (popup && !IsPartOf(object, *popup)) || !IsInFrame(object, letters))
            continue;
        const std::vector<RaycastHit> hits = HitsAt(letters.Center());
        const SceneObject *front = hits.empty() ? nullptr : hits.front().object.Get();
        // A text that touches go through can't be judged, since the hits don't tell whether it lies in front.
        const bool canTell =
            std::ranges::any_of(hits, [&](const RaycastHit &hit) { return hit.object.Get() == &object; });
        const Selectable *button = front ? front->GetComponentInParent<Selectable>() : nullptr;
        // The text and what lies in front belong together if one contains the other, or if both
        // are parts of one button.
        const bool isOwn = !front || IsPartOf(object, *front) || IsPartOf(*front, object) ||
                           (button && IsPartOf(object, *button->Host()));
        // The first hit that belongs to the text; the hits before it lie in front. If there is
        // none, all hits are searched for a shade.
        const auto own = std::ranges::find_if(hits, [&](const RaycastHit &hit) {
            return IsPartOf(object, *hit.object) || IsPartOf(*hit.object, object);
        });
        if (!isOwn && std::any_of(hits.begin(), own, [&](const RaycastHit &hit) { return isShade(*hit.object); }))
            continue;
        const Canvas *canvas = Canvas::Of(*label)->Root();
        // Only buttons count as covers. Outside of popups, they must also be on the text's own
        // root canvas, since another canvas may be a layer that is meant to lie above.
        if (canTell && !isOwn && button && (popup || Canvas::Of(*button)->Root() == canvas))
            covered.push_back(
                Format("\"{0}\" of {1} is covered by {2}", TextOf(*label), PathOf(object), PathOf(*button->Host())));
        for (const Text &other : texts) {
            const Rect &theirs = other.letters;
            // The overlap is negative if the areas are apart. Letters from 10 to 50 and from 47 to
            // 90 overlap by 50 - 47 = 3 pixels, which counts if the height also overlaps by more
            // than 2.
            const float width = std::min(letters.XMax(), theirs.XMax()) - std::max(letters.x, theirs.x);
            const float height = std::min(letters.YMax(), theirs.YMax()) - std::max(letters.y, theirs.y);
            if (width > 2 && height > 2 && other.canvas == canvas && TextOf(*label) != TextOf(*other.label))
                covered.push_back(Format("\"{0}\" of {1} lies on \"{2}\" of {3}", TextOf(*label), PathOf(object),
                                         TextOf(*other.label), PathOf(*other.label->Host())));
        }
        texts.push_back({label, canvas, letters});
    }
    return Join("\n", covered);
}

// Returns by how many pixels the visible face of a button extends beyond the area that takes touches.
static float DeadEdgeOf(const Selectable &button) {
    std::vector<Vector3> face, touched;
    for (Graphic *part : button.GetComponentsInChildren<Graphic>()) {
        // Parts of a button inside this button belong to that one, and would falsify both areas
        // here.
        if (!part->IsEnabled() || part->GetComponentInParent<Selectable>() != &button)
            continue;
        const auto corners = part->GetRectTransform()->WorldCorners();
        // A part that takes touches is never counted as the face, since no edge of it could be
        // dead.
        if (part->IsRaycastTarget())
            touched.insert(touched.end(), corners.begin(), corners.end());
        else if (part->Name() == "Face" && part->Color().a > 0)
            face.insert(face.end(), corners.begin(), corners.end());
    }
    if (face.empty() || touched.empty())
        return 0;
    const Rect seen = AreaAround(*button.Host(), face), heard = AreaAround(*button.Host(), touched);
    // The largest of the four sides: a face from 0 to 100 over a touch area from 0 to 90 gives 10.
    // The result is negative if the touch area is larger on every side.
    return std::max({heard.x - seen.x, heard.y - seen.y, seen.XMax() - heard.XMax(), seen.YMax() - heard.YMax()});
}

// Checks the texts and buttons below this object for overflow, size and dead edges. Texts that are
// keys in typed may be shortened with an ellipsis.
Objection FindLayoutFaults(const SceneObject &top, const Dictionary &typed) {
    constexpr float smallestText = 28, smallestButton = 96, tolerance = 0.5f;
    // The scale relative to the root canvas, so that the limits above hold in the canvas's own
    // units, whatever the size of the window. An object with scale 0.25 on a canvas with scale 0.5
    // gives 0.5.
    const auto scaleOf = [](const Component &part) {
        return part.GetTransform()->LossyScale().y / Canvas::Of(part)->Root()->GetTransform()->LossyScale().y;
    };
    // Parts that are scrolled away or off the screen still count, since a player can come to see
    // them; parts that are shrunk to nothing don't.
    const auto counts = [&](const Component &part) {
        return part.IsEnabled() && scaleOf(part) > 0 && WhatHides(*part.Host()) != "is faded out";
    };
    std::vector<std::string> faults;
    for (Label *label : top.GetComponentsInChildren<Label>()) {
        if (label->Text().empty() || !counts(*label))
            continue;
        // Overflows passes over texts with an ellipsis, so shortened ones are found here.
        const bool isShortened =
            label->Overflow() == TextOverflow::Ellipsis && IsCutOff(label->LaidOut()) && !typed.Has(TextOf(*label));
        if (isShortened || Overflows(*label))
            faults.push_back(Format("The text \"{0}\" overflows {1}", TextOf(*label), PathOf(*label->Host())));
        // The font size after fitting and scaling decides: 40 at a scale of 0.5 is 20, and so too
        // small. Anything from 27.5 on passes.
        if (const float size = label->LaidOut().FontSize() * scaleOf(*label); size < smallestText - tolerance)
            faults.push_back(Format("The text of {0} has only {1:F0} px", PathOf(*label->Host()), size));
    }
    for (const Selectable *button : top.GetComponentsInChildren<Selectable>()) {
        // Scrollbars are exempt from the smallest size, as they are thin by nature.
        if (!counts(*button) || dynamic_cast<const Scrollbar *>(button))
            continue;
        const Vector2 size = button->GetRectTransform()->Size() * scaleOf(*button);
        // The shorter side decides, so a button of 200 x 90 is too small.
        if (std::min(size.x, size.y) < smallestButton - tolerance)
            faults.push_back(Format("{0} has only {1:F0} x {2:F0} px", PathOf(*button->Host()), size.x, size.y));
        if (const float edge = DeadEdgeOf(*button); edge > 2)
            faults.push_back(
                Format("The face of {0} hears no finger on its last {1:F0} pixels", PathOf(*button->Host()), edge));
    }
    return Join("\n", faults);
}

// Returns the object of the popup in front, or null. A campaign's popup takes precedence over one
// of the popup service.
SceneObject *PopupOnTop() {
    // A campaign's own popup is a root object, which CurrentPopup doesn't know. Searching only the roots is quick, and
    // many steps ask in each frame.
    for (const std::unique_ptr<Scene> &scene : Stage::Current().Scenes()) {
        for (const Transform *root : scene->Roots()) {
            if (root->Host()->IsActiveInHierarchy() && root->GetComponent<gs::crm::v3::popup::PopupView>())
                return root->Host();
        }
    }
    // Null before the game has its services.
    const Norvex::ServiceRef<Norvex::IPopupService> popups;
    const Norvex::AbstractPopup *popup = popups ? popups->CurrentPopup() : nullptr;
    return popup ? popup->Host() : nullptr;
}

// The name of the state that the game's flow is in; empty while there is no game controller.
std::string FlowState() {
    const auto *flow = Norvex::Services::Container().ResolveOpt<IGameController>();
    return flow ? std::string(flow->StateAnimator().CurrentState().name) : "";
}

// Lists the window's size, the flow's state, the readable texts and the visible buttons, each on a
// line of its own, for whoever has to find out why a step failed.
std::string DescribeScreen() {
    std::string text = Format("On the screen of {0}x{1}:\n", WholeScreen().width, WholeScreen().height);
    if (const std::string state = FlowState(); !state.empty())
        text += Format("  flow    {0}\n", state);
    // Line breaks within a text are written as \n, so that each text keeps to one line.
    for (Label *label : ShownLabels(Stage::Current().FindComponents<Label>()))
        text += Format("  text    {0} \"{1}\"\n", PathOf(*label->Host()), Replace(TextOf(*label), "\n", "\\n"));
    for (const Selectable *button : Stage::Current().FindComponents<Selectable>()) {
        // A button that can't be touched is listed with its reason. For the others the reason is
        // empty, and TrimEnd removes the space before it.
        if (SceneObject &object = *button->Host(); WhatHides(object).empty())
            text += TrimEnd(Format("  button  {0} {1}", PathOf(object), WhatKeepsFingersFrom(object))) + "\n";
    }
    return text;
}

}
