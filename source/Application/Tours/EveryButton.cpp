#include "Application/Tours/EveryButton.h"

#include "Application/Tours/Finger.h"
#include "Application/Tours/Tour.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Game/Flow/IGameController.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/LeadsOn.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Canvas/Slider.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Text/Label.h"

#include <cstdio>
#include <set>
#include <sys/wait.h>
#include <unistd.h>
#include <unordered_map>
#include <unordered_set>

namespace Tarrowby {

namespace {

constexpr TimeSpan timeToAnswer = TimeSpan::FromTicks(2 * TimeSpan::TicksPerSecond);
constexpr TimeSpan watchedFrame = TimeSpan::FromTicks(TimeSpan::TicksPerSecond / 20);
constexpr TimeSpan unwatchedFrame = TimeSpan::FromTicks(TimeSpan::TicksPerSecond / 4);
// Real seconds after which a copy of this process counts as hanging.
constexpr uint32_t patienceWithCopies = 60;

// --- Changes on the screen ---

// A hash of how each active object looks.
using Looks = std::unordered_map<const SceneObject *, size_t>;

void Mix(size_t &look, size_t part) { look = (look ^ part) * 0x9E3779B97F4A7C15u + (look >> 29); }
void Mix(size_t &look, float part, float steps) { Mix(look, size_t(std::lround(part * steps))); }

size_t LookOf(const SceneObject &object) {
    const Transform &place = *object.GetTransform();
    size_t look = 1;
    Mix(look, place.LocalPosition().x, 1);
    Mix(look, place.LocalPosition().y, 1);
    Mix(look, place.LocalScale().x, 50);
    Mix(look, place.LocalScale().y, 50);
    Mix(look, place.LocalRotation().z, 100);
    for (const std::unique_ptr<Component> &component : object.Components()) {
        if (const auto *group = dynamic_cast<const CanvasGroup *>(component.get()))
            Mix(look, group->Alpha(), 20);
        const auto *graphic = dynamic_cast<const Graphic *>(component.get());
        if (!graphic)
            continue;
        Mix(look, graphic->IsEnabled());
        for (const float part : {graphic->Color().r, graphic->Color().g, graphic->Color().b, graphic->Color().a})
            Mix(look, part, 20);
        if (const auto *image = dynamic_cast<const Image *>(graphic))
            Mix(look, size_t(image->OverrideSprite() ? image->OverrideSprite() : image->Sprite()));
        if (const auto *label = dynamic_cast<const Label *>(graphic))
            Mix(look, std::hash<std::string>()(label->Text()));
    }
    return look;
}

void AddLooks(const std::vector<Transform *> &siblings, Looks &looks) {
    for (const Transform *each : siblings) {
        const SceneObject &object = *each->Host();
        // Skips the world behind a popup, since it keeps moving.
        if (!object.IsActiveSelf() || (object.Name() == "World" && Sight::PopupOnTop()))
            continue;
        looks[&object] = LookOf(object);
        AddLooks(each->Children(), looks);
    }
}

Looks LooksNow() {
    Looks looks;
    for (const std::unique_ptr<Scene> &scene : Stage::Current().Scenes())
        AddLooks(scene->Roots(), looks);
    return looks;
}

// The objects that came, went or look different.
std::vector<const SceneObject *> Changed(const Looks &before, const Looks &now) {
    std::vector<const SceneObject *> changed;
    for (const auto &[object, look] : now) {
        if (const auto old = before.find(object); old == before.end() || old->second != look)
            changed.push_back(object);
    }
    for (const auto &[object, look] : before) {
        if (!now.contains(object))
            changed.push_back(object);
    }
    return changed;
}

// Returns the triggers that are set, but lead nowhere from the current state of their popup or of the game's flow. Of
// the flow's triggers, only STORE is checked: the others are reset before the flow waits for them.
std::set<std::string> LeftTriggers() {
    const auto *flow = Norvex::Services::Container().ResolveOpt<IGameController>();
    std::set<std::string> left;
    for (const Animator *animator : Stage::Current().FindComponents<Animator>()) {
        const bool isFlow = flow && animator == &flow->StateAnimator();
        if (!isFlow && !animator->GetComponent<Norvex::AbstractPopup>())
            continue;
        for (const std::string &trigger : animator->PendingTriggers())
            if ((!isFlow || trigger == GameControllerState::STORE) && !LeadsOn(*animator, trigger).value_or(true))
                left.insert(Format("the trigger {0} of {1}", trigger, animator->Name()));
    }
    return left;
}

// --- What can be tapped ---

// Returns a name for the current page: the flow's state, the popup and the states of the popup's animator.
std::string Page() {
    std::string page = Sight::FlowState();
    const SceneObject *popup = Sight::PopupOnTop();
    if (!popup)
        return page;
    page += ", " + popup->Name();
    // Adds the popup's type, since the popups of many events have the same name.
    if (const auto *known = popup->GetComponent<Norvex::AbstractPopup>(); known && known->Config())
        page += Format(" {0}", known->Config()->type);
    if (const auto *animator = popup->GetComponent<Animator>())
        for (int layer = 0; layer < animator->LayerCount(); ++layer)
            page += Format(", {0}", animator->CurrentState(layer).name);
    return page;
}

struct TriedButton {
    Ref<SceneObject> object;
    std::string name;
    Vector2 point;
};

std::string WithoutNumbers(std::string text) {
    std::erase_if(text, [](char letter) { return letter >= '0' && letter <= '9'; });
    return text;
}

// Returns the buttons that can be tapped; only one of those whose names differ just in their numbers.
std::vector<TriedButton> Targets() {
    std::vector<TriedButton> targets;
    std::set<std::string> names;
    for (IPointerClickHandler *handler : Stage::Current().FindComponents<IPointerClickHandler>()) {
        auto &component = dynamic_cast<Component &>(*handler);
        if (!component.IsEnabled() || dynamic_cast<TextField *>(handler) || dynamic_cast<Slider *>(handler))
            continue;
        SceneObject &object = *component.Host();
        const Sight::Aim aim = Sight::AimAt(object);
        const std::string name =
            Format("{0} \"{1}\"", Replace(Sight::PathOf(object), "RootProjectContext/Screens/Views/", ""),
                   Join(" ", Sight::TextsOf(object)));
        if (aim.obstacle.empty() && aim.point && names.insert(WithoutNumbers(name)).second)
            targets.push_back({&object, name, *aim.point});
    }
    return targets;
}

// Whether silent-buttons.txt lists the button. A line has a part of the button's name, and after " on " a part of the
// page's.
bool IsMeantToBeSilent(const std::string &page, const std::string &name) {
    static const std::vector<std::string> lines = Split(ReadFile(TourScript::Folder() / "silent-buttons.txt"), '\n');
    return std::ranges::any_of(lines, [&](const std::string &line) {
        const size_t on = std::min(line.find(" on "), line.size());
        return !line.empty() && line[0] != '#' && Contains(name, line.substr(0, on)) &&
               (on == line.size() || Contains(page, line.substr(on + 4)));
    });
}

// --- Copies of the process ---

// Runs `play` in a copy of the process. Returns true if `play` reports a fault, or if the copy fails.
bool InCopy(Tour &tour, const std::string &what, const std::function<bool()> &play) {
    std::fflush(nullptr);
    const pid_t copy = fork();
    if (copy == 0) {
        bool hasFound = true;
        alarm(patienceWithCopies);
        try {
            tour.LiveOnAsCopy();
            hasFound = play();
        } catch (const std::exception &error) {
            std::fprintf(stderr, "%s\n    fails: %s\n", what.c_str(), error.what());
        }
        std::fflush(nullptr);
        _exit(hasFound);
    }
    const uint32_t left = alarm(0);
    int status = 0;
    while (waitpid(copy, &status, 0) < 0 && errno == EINTR)
        ;
    if (WIFSIGNALED(status))
        std::fprintf(stderr, "%s\n    ends the game with the signal %d\n", what.c_str(), WTERMSIG(status));
    // Restarts the alarm that alarm(0) has stopped above. If there was none, `left` is 0, and nothing happens.
    alarm(left);
    return status != 0;
}

// Whether the screen changes after a tap. For the first 0.4 seconds, changes of buttons don't count: a tapped button
// always moves for a moment, and another one may lose the selection.
bool Answers(Tour &tour, const Looks &before, const std::unordered_set<const SceneObject *> &restless) {
    bool answers = false;
    TimeSpan frame = watchedFrame;
    for (TimeSpan waited; waited < timeToAnswer; waited += frame) {
        tour.Frame(frame);
        if (answers)
            continue;
        const bool isPressOver = waited > TimeSpan::FromMilliseconds(400);
        const Looks now = LooksNow();
        answers = std::ranges::any_of(Changed(before, now), [&](const SceneObject *object) {
            return !restless.contains(object) &&
                   (isPressOver || !now.contains(object) || !object->GetComponentInParent<Selectable>());
        });
        if (answers)
            frame = unwatchedFrame;
    }
    return answers;
}

bool Tap(Tour &tour, const TriedButton &target, const std::string &what, const Looks &before,
         const std::unordered_set<const SceneObject *> &restless) {
    const std::set<std::string> leftBefore = LeftTriggers();
    const std::string page = Page();
    Finger(tour).Tap(target.point);
    const bool answers = Answers(tour, before, restless) || Page() != page;
    if (!answers)
        std::fprintf(stderr, "%s\n    does nothing\n", what.c_str());
    std::set<std::string> left = LeftTriggers();
    std::erase_if(left, [&](const std::string &trigger) { return leftBefore.contains(trigger); });
    if (!left.empty())
        std::fprintf(stderr, "%s\n    leaves %s\n", what.c_str(), Join(", ", left).c_str());
    return !answers || !left.empty();
}

}

void EveryButton::Try(Tour &tour) {
    if (!tour.TriesEveryButton())
        return;
    // The buttons that were tried, with their pages, since tours visit the same pages again and again.
    static std::set<std::string> tried;
    const std::string page = Page();
    std::vector<TriedButton> targets = Targets();
    std::erase_if(targets, [&](const TriedButton &target) {
        return !tried.insert(page + WithoutNumbers(target.name)).second || IsMeantToBeSilent(page, target.name);
    });
    if (targets.empty())
        return;
    const std::string place = Format("{0} (on {1})", tour.Origin(), page);
    const bool hasFound = InCopy(tour, place, [&] {
        // Objects that still move after a while, and so will never rest.
        std::unordered_set<const SceneObject *> restless;
        tour.Wait(TimeSpan::FromSeconds(3));
        Looks before = LooksNow();
        for (int frame = 0; frame < 30; ++frame) {
            tour.Frame(watchedFrame);
            Looks now = LooksNow();
            for (const SceneObject *object : Changed(before, now))
                restless.insert(object);
            before = std::move(now);
        }
        bool found = false;
        for (const TriedButton &target : targets) {
            // The button may have moved or gone since it was found.
            const Sight::Aim aim = target.object ? Sight::AimAt(*target.object) : Sight::Aim{{}, "gone"};
            if (!aim.obstacle.empty())
                continue;
            const std::string what = Format("{0}: {1}", place, target.name);
            found |= InCopy(tour, what, [&] {
                return Tap(tour, {target.object, target.name, *aim.point}, what, before, restless);
            });
        }
        return found;
    });
    if (hasFound)
        tour.Memory("every button").Set("hasFound", true);
}

void EveryButton::RequireAnswers(const Tour &tour) {
    if (tour.Memory("every button").Has("hasFound"))
        throw TourFailure("Buttons that lead nowhere are named above");
}

}
