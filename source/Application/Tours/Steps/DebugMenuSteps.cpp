/*
 * Walks through the debug menu and the debug canvas by keys alone and takes pictures on the way.
 * The menu is a tree of pages: VisitPages() goes to each button with the tab key, enters with
 * return and comes back with escape. The canvas has foldable groups: VisitGroups() types a group's
 * name, unfolds it and folds it again. The tour fails if a button or group can't be reached.
 */
#include "Application/Tours/Tour.h"
#include "Engine/UI/Desktop/Foldouts.h"
#include "Foundation/Text.h"
#include "Game/Debug/DebugMenu.h"
#include "Game/Debug/DebugMenuRoot.h"
#include "Game/Debug/IDebugService.h"
#include "Game/Debug/KeyboardQuickScroller.h"
#include "Game/UI/DebugTools/DebugFormRows.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

namespace {

void PressKey(Tour &tour, KeyCode key) {
    Input::PostKey(key, true);
    // Press and release fall into different frames, so the key is down for one frame.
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

// Presses the tab key until the button is selected.
void GoToButton(Tour &tour, const std::string &name) {
    const SceneObject *page = OpenDebugMenu().ShownPage();
    const auto isReached = [&] {
        const SceneObject *selected = EventSystem::Current()->SelectedObject();
        // The parent is compared too, since a button on another page may have the same name.
        return selected && selected->Name() == name && selected->GetTransform()->Parent() == page->GetTransform();
    };
    for (int presses = 0; !isReached(); ++presses) {
        // Counts the presses already made, so the failure comes after 500 of them rather than the
        // loop running forever.
        if (presses == 500)
            throw TourFailure("The tab key never comes to " + name);
        PressKey(tour, KeyCode::Tab);
    }
}

// The buttons to further pages, which stand before the tools.
std::vector<std::string> PageButtons() {
    // Names instead of pointers, because VisitPages() leaves the page between two buttons and
    // looks each one up again. Only direct children of the page are considered.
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
    // Goes into the depth first, and the pictures' names grow with it: from "menu", a button
    // "Tools" leads to "menu-Tools". The names are gathered before the first page is entered.
    for (const std::string &name : PageButtons()) {
        GoToButton(tour, name);
        PressKey(tour, KeyCode::Return);
        VisitPages(tour, path + "-" + name);
        // Must lead back to this page, as GoToButton() searches the page shown for the next name.
        PressKey(tour, KeyCode::Escape);
    }
}

// All groups, also those within others.
std::vector<Norvex::Foldout *> ShownGroups() {
    const Norvex::ServiceRef<IDebugService> tools;
    const DebugMenu *canvas = tools ? tools->Menu() : nullptr;
    if (!canvas || !canvas->Showing())
        throw TourFailure("The debug canvas is not open");
    std::vector<Norvex::Foldout *> groups = canvas->GetComponentsInChildren<Norvex::Foldout>(true);
    // The search above also brings inactive groups. Dropped are those switched off themselves and
    // those that belong to the rows of a form.
    std::erase_if(groups, [](const Norvex::Foldout *group) {
        return !group->Host()->IsActiveSelf() || group->GetComponentInParent<DebugFormRows>(true);
    });
    return groups;
}

void GoToGroup(Tour &tour, const Norvex::Foldout &group) {
    Input::PostText(ToLower(group.Name()));
    tour.Frame();
    // Waits until typing counts as ended.
    tour.Wait(TimeSpan::FromSeconds(KeyboardQuickScroller::BUFFER_TIME + 0.1));
    if (EventSystem::Current()->SelectedObject() != group.Handle()->Host())
        throw TourFailure("Typing doesn't lead to " + group.Name());
}

void VisitGroups(Tour &tour, const std::string &path) {
    // The pointers are gathered once, before anything unfolds, so the groups must stay alive for
    // the whole walk.
    for (const Norvex::Foldout *group : ShownGroups()) {
        GoToGroup(tour, *group);
        // The enter key toggles, so it is pressed only on a closed group; one already open would
        // be folded before its picture.
        if (!group->IsOpen())
            PressKey(tour, KeyCode::Return);
        // Goes to the group again: now that it is open, there is enough below to scroll it to the top.
        GoToGroup(tour, *group);
        tour.TakePicture(path + "-" + group->Name());
        PressKey(tour, KeyCode::Return);
        if (group->IsOpen())
            throw TourFailure("The enter key doesn't fold " + group->Name());
    }
}

const TourVocabulary debugMenuWords("The debug menu",
                                    {{"visit every page of the debug menu as NAME",
                                      "by keys alone; the pictures begin with the name",
                                      [](Tour &tour, const TourArguments &with) { VisitPages(tour, with.Text(0)); }},
                                     {"visit every group of the debug canvas as NAME", "the same",
                                      [](Tour &tour, const TourArguments &with) { VisitGroups(tour, with.Text(0)); }}});

}

}
