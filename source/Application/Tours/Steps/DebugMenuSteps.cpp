#include "Application/Tours/Tour.h"
#include "Game/Debug/DebugMenuRoot.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

namespace {

void PressKey(Tour &tour, KeyCode key) {
    Input::PostKey(key, true);
    tour.Frame();
    Input::PostKey(key, false);
    tour.Frame();
}

DebugMenuRoot &OpenDebugMenu() {
    DebugMenuRoot *menu = DebugMenuRoot::Instance();
    if (!menu || !menu->IsOpen())
        throw TourFailure("The debug menu is not open");
    return *menu;
}

// With the tab key, as far as it takes.
void GoToButton(Tour &tour, const std::string &name) {
    const SceneObject *page = OpenDebugMenu().ShownPage();
    const auto isReached = [&] {
        const SceneObject *selected = EventSystem::Current()->SelectedObject();
        return selected && selected->Name() == name && selected->GetTransform()->Parent() == page->GetTransform();
    };
    for (int presses = 0; !isReached(); ++presses) {
        if (presses == 500)
            throw TourFailure("The tab key never comes to " + name);
        PressKey(tour, KeyCode::Tab);
    }
}

// Those to further pages, which stand before the tools.
std::vector<std::string> PageButtons() {
    std::vector<std::string> names;
    for (const Transform *child : OpenDebugMenu().ShownPage()->GetTransform()->Children())
        if (child->GetComponent<Button>())
            names.push_back(child->Name());
    return names;
}

void VisitPages(Tour &tour, const std::string &path) {
    tour.Frame();
    tour.TakePicture(path);
    tour.Frame();
    for (const std::string &name : PageButtons()) {
        GoToButton(tour, name);
        PressKey(tour, KeyCode::Return);
        VisitPages(tour, path + "-" + name);
        PressKey(tour, KeyCode::Escape);
    }
}

const TourVocabulary debugMenuWords("The debug menu",
                                    {{"visit every page of the debug menu as NAME",
                                      "by keys alone; the pictures begin with the name",
                                      [](Tour &tour, const TourArguments &with) { VisitPages(tour, with.Text(0)); }}});

}

}
