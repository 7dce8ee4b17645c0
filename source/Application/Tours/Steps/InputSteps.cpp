/*
 * Turns the phrases of a tour into input of finger, mouse, wheel and keyboard. Most pointer steps
 * let a Finger reach their first place and then act at the point it returns, while the "try to"
 * steps only locate it and act at once. Wheel, keys and text are posted to Input, and a frame must
 * follow for the game to take them in. A plain tap also compares the screen and the purse before
 * and after. Two steps carry another step inside them, which is played while a key or the finger
 * is held down.
 */
#include "Application/Tours/EveryButton.h"
#include "Application/Tours/Finger.h"
#include "Application/Tours/Purse.h"
#include "Application/Tours/Tour.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/PriceTag.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/ScreenArea.h"
#include "StandIns/Phone/PhoneSheet.h"

#include <algorithm>

namespace Tarrowby {

namespace {

// Half a second, for drags whose phrase names no TIME.
constexpr TimeSpan usualDrag = TimeSpan::FromTicks(TimeSpan::TicksPerSecond / 2);

// Describes the screen without any digits, since clocks change by themselves.
std::string ScreenWithoutNumbers() {
    std::string screen = Sight::DescribeScreen();
    // A clock that goes from 00:12 to 00:11 leaves ":" both times, so it doesn't pass for an
    // answer to a tap. In turn, a tap has to change more than digits to count as answered.
    std::erase_if(screen, [](char letter) { return letter >= '0' && letter <= '9'; });
    return screen;
}

// Whether a tap here hits a button that is guarded against buying by mistake.
bool HasPriceTag(const Vector2 &point) {
    const EventSystem *system = EventSystem::Current();
    const std::vector<RaycastHit> hits = system ? system->RaycastAll(point) : std::vector<RaycastHit>();
    // Only the first hit matters, as it is what the tap would reach. The hit may be a label inside
    // a button, so the handler is looked up from there. Without an event system or a hit there is
    // no button, and the answer is false.
    const SceneObject *button =
        hits.empty() ? nullptr : EventSystem::FindHandler<IPointerClickHandler>(hits.front().object.Get());
    return button && button->GetComponent<PriceTag>();
}

// Taps the place and then checks the outcome: nothing may be sold without a PriceTag, and the
// screen may have to change. All that is compared later has to be read before the first tap, since
// the tap can change or remove it.
void TapPlace(Tour &tour, std::string_view place, int times) {
    constexpr TimeSpan limit = TimeSpan::FromTicks(2 * TimeSpan::TicksPerSecond);
    Finger finger(tour);
    const Vector2 point = finger.Reach(place);
    EveryButton::Try(tour);
    const bool mustAnswer = tour.SwitchesNothingOff() && !Sight::FindShown(place).empty();
    const std::string before = mustAnswer ? ScreenWithoutNumbers() : "";
    Purse::Remember(tour);
    const std::optional<int64_t> coins = Purse::Coins();
    // Read before tapping, since the button may be gone afterwards. A sheet that is already open
    // also permits a sale, as the tap may be the answer to it.
    const bool maySell = HasPriceTag(point) || !StandIns::PhoneSheet::Shown().empty();
    for (int tap = 0; tap < times; ++tap)
        finger.Tap(point);
    // The tap may have ended the game.
    const std::optional<int64_t> coinsLeft = Purse::Coins();
    // Coins are compared only if they could be counted both before and after: an empty optional is
    // less than any number, so a missing earlier count never looks like a loss. Going from 500 to
    // 400 fails, from 500 to 520 doesn't.
    if (!maySell && ((coinsLeft && coinsLeft < coins) || StandIns::PhoneSheet::Shown() == "StoreSheet"))
        throw TourFailure(Format("{0} sells something, but has no PriceTag", place));
    // The answer may take some frames to appear, so this looks repeatedly for up to two seconds.
    if (mustAnswer)
        tour.WaitUntil([&] { return Unless(ScreenWithoutNumbers() != before, Format("{0} does nothing", place)); },
                       limit);
}

// A drag that ends where it starts keeps the finger down in one spot for the given time.
void HoldPlace(Tour &tour, const TourArguments &with) {
    Finger finger(tour);
    const Vector2 point = finger.Reach(with[0]);
    finger.Drag(point, point, with.Time(1));
}

void DragTo(Tour &tour, const TourArguments &with, TimeSpan duration) {
    Finger finger(tour);
    const Vector2 from = finger.Reach(with[0]);
    // The target is located only after the start was reached, since things may move during that
    // wait. Unlike the start, it needn't be free to tap.
    finger.Drag(from, Finger::Locate(with[1]), duration);
}

void DragBy(Tour &tour, const TourArguments &with, TimeSpan duration) {
    Finger finger(tour);
    const Vector2 from = finger.Reach(with[0]);
    // Turns percentages into a distance in the window. In a window of 1080x1920, "10,-25" moves
    // the finger 108 to the right and 480 down.
    finger.Drag(from, from + Sight::ReadPair(with[1]) / 100 * Vector2(ScreenArea::Window().Size()), duration);
}

void TurnWheel(Tour &tour, const TourArguments &with) {
    // The pointer has to be at the place before the wheel turns, since scrolling goes to what lies
    // under it.
    Input::PostPointer(Finger(tour).Reach(with[0]));
    Input::PostScroll({0, float(with.Number(1))});
    tour.Frame();
}

// Looks for a known name first, then a single character, then a function key. The order matters
// for "F", which is the letter, while "F1" is longer and gets to the last case.
KeyCode KeyNamed(std::string_view name) {
    using enum KeyCode;
    constexpr std::pair<std::string_view, KeyCode> keys[] = {
        {"Escape", Escape},       {"Return", Return},      {"Space", Space},     {"Tab", Tab},
        {"Backspace", Backspace}, {"Delete", Delete},      {"Up", UpArrow},      {"Down", DownArrow},
        {"Left", LeftArrow},      {"Home", Home},          {"End", End},         {"Right", RightArrow},
        {"PageUp", PageUp},       {"PageDown", PageDown},  {"Shift", LeftShift}, {"Control", LeftControl},
        {"Alt", LeftAlt},         {"Command", LeftCommand}};
    for (const auto &[known, key] : keys) {
        if (known == name)
            return key;
    }
    // The codes of character keys equal their lower-case characters, so "R" and "r" name the same
    // key. Shift has to be named separately.
    if (name.size() == 1 && name[0] > ' ')
        return KeyCode(ToLower(char32_t(name[0])));
    // Text that is no number becomes 0 and falls out of the range, so "Foo" and "F13" both end in
    // the failure below. "F12" gives F1 + 11.
    if (const int number = name.starts_with('F') ? TryParse<int>(name.substr(1)).value_or(0) : 0;
        number >= 1 && number <= 12)
        return KeyCode(int(F1) + number - 1);
    throw TourFailure("There is no key " + std::string(name));
}

// Posts all keys of a combination such as "Control+a" in the order they are written, and lets the
// game see them in one frame.
void PostKeys(Tour &tour, std::string_view names, bool isDown) {
    for (const std::string &name : Split(names, '+'))
        Input::PostKey(KeyNamed(name), isDown);
    tour.Frame();
}

// Pressing and releasing take a frame each, so the game sees the keys held in between.
void PressKeys(Tour &tour, const TourArguments &with) {
    PostKeys(tour, with[0], true);
    PostKeys(tour, with[0], false);
}

void PlayWithKeys(Tour &tour, const TourArguments &with) {
    // In "with Control held, tap Row[2]", the second argument is the whole step "tap Row[2]". It
    // is read before the keys go down, and then played with arguments of its own.
    const auto step = TourVocabulary::ReadStep(with[1]);
    PostKeys(tour, with[0], true);
    step.phrase->play(tour, step.arguments);
    PostKeys(tour, with[0], false);
}

// Doesn't go through TapPlace, so neither a change of the screen nor a PriceTag is asked for.
void TapWithRightButton(Tour &tour, const TourArguments &with) {
    Finger finger(tour, PointerButton::Right);
    finger.Tap(finger.Reach(with[0]));
}

void DragWithRightButton(Tour &tour, const TourArguments &with) {
    Finger finger(tour, PointerButton::Right);
    const Vector2 from = finger.Reach(with[0]);
    finger.Drag(from, Finger::Locate(with[1]), usualDrag);
}

void PointAt(Tour &tour, const TourArguments &with) {
    Input::PostPointer(Finger(tour).Reach(with[0]));
    tour.Frame();
}

void PlayWhileDragging(Tour &tour, const TourArguments &with) {
    const auto step = TourVocabulary::ReadStep(with[2]);
    Finger finger(tour);
    const Vector2 from = finger.Reach(with[0]);
    // The inner step is handed to the drag as a callback, so that it runs while this finger is
    // still down.
    finger.Drag(from, Finger::Locate(with[1]), usualDrag, [&] { step.phrase->play(tour, step.arguments); });
}

void TypeText(Tour &tour, const TourArguments &with) {
    Input::PostText(with.Text(0));
    // Keeps the text as a key in "typed", which the layout checks pass on to
    // Sight::FindLayoutFaults.
    tour.Memory("typed").Set(with.Text(0), true);
    tour.Frame();
}

// The first list holds steps that act, the second holds checks that return an objection, empty if
// they pass. Words in capitals become the arguments, counted from 0 in the order of the phrase, so
// the TIME after two PLACEs is argument 2.
const TourVocabulary inputWords(
    "Finger and keys",
    {{"tap PLACE", "waits until it rests, is not covered and is interactable",
      [](Tour &tour, const TourArguments &with) { TapPlace(tour, with[0], 1); }},
     {"tap PLACE twice", "", [](Tour &tour, const TourArguments &with) { TapPlace(tour, with[0], 2); }},
     {"tap PLACE with the right button", "of the mouse", TapWithRightButton},
     {"drag PLACE to PLACE with the right button", "", DragWithRightButton},
     {"point at PLACE", "with the mouse, no button held", PointAt},
     {"hold PLACE for TIME", "", HoldPlace},
     {"drag PLACE to PLACE", "in half a second",
      [](Tour &tour, const TourArguments &with) { DragTo(tour, with, usualDrag); }},
     {"drag PLACE to PLACE in TIME", "",
      [](Tour &tour, const TourArguments &with) { DragTo(tour, with, with.Time(2)); }},
     {"drag PLACE to PLACE and there STEP", "before it is let go", PlayWhileDragging},
     {"flick PLACE to PLACE", "so quickly that the game sees all of it in one frame",
      [](Tour &tour, const TourArguments &with) {
          Finger finger(tour);
          const Vector2 from = finger.Reach(with[0]);
          finger.Flick(from, Finger::Locate(with[1]));
      }},
     {"drag PLACE by X%,Y%", "parts of the screen, to the right and up",
      [](Tour &tour, const TourArguments &with) { DragBy(tour, with, usualDrag); }},
     {"drag PLACE by X%,Y% in TIME", "",
      [](Tour &tour, const TourArguments &with) { DragBy(tour, with, with.Time(2)); }},
     {"try to tap PLACE", "now, whatever lies over it",
      [](Tour &tour, const TourArguments &with) { Finger(tour).Tap(Finger::Locate(with[0])); }},
     {"try to drag PLACE to PLACE", "",
      [](Tour &tour, const TourArguments &with) {
          // Both ends are taken as they are now, without waiting for the start to become free.
          Finger(tour).Drag(Finger::Locate(with[0]), Finger::Locate(with[1]), usualDrag);
      }},
     {"scroll PLACE by NUMBER", "lines of the wheel; up is positive", TurnWheel},
     {"press KEY", "Escape, Return, Left, F1, r, Control+a", PressKeys},
     {"with KEY held, STEP", "with Control held, tap Row[2]", PlayWithKeys},
     {"type TEXT", "", TypeText}},
    {{"PLACE can be tapped", "", [](Tour &, const TourArguments &with) { return Sight::AimAt(with[0]).obstacle; }},
     {"PLACE cannot be tapped", "it is shown, but covered or not interactable", [](Tour &, const TourArguments &with) {
          const Sight::Aim aim = Sight::AimAt(with[0]);
          // Without a point there is nothing to aim at, and the reason for that is the objection.
          // A place that isn't shown therefore doesn't pass as one that cannot be tapped.
          return aim.point ? Unless(!aim.obstacle.empty(), with[0] + " can be tapped") : aim.obstacle;
      }}});

}

}
