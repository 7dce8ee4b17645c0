/*
 * Keeps a debug menu as a stack of pages, of which only the top one is shown. Opening collects the
 * tools once, builds the root page anew and pushes it; a page opened from there hides the one
 * below, and going back destroys the top and shows the one beneath. Closing ends the tools' visits
 * and the alerts, then destroys the whole stack. From the end of Open until Close the stack holds
 * at least one page, and ShowTop depends on that. The menu opened last is remembered for the whole
 * process.
 */
#include "Game/Debug/DebugMenuRoot.h"

#include "Game/Debug/DebugMenu.h"
#include "Game/Debug/IDebugService.h"
#include "Game/UI/DebugTools/ModalAlert.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/UI/Desktop/KeyboardFocus.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

using Norvex::KeyboardFocus;
using Norvex::ServiceRef;
using Norvex::Services;

void DebugMenuRoot::Describe(TypeDescription<DebugMenuRoot> type) {
    using Self = DebugMenuRoot;
    type.Base<Component>()
        .Fields<&Self::layout, &Self::pages, &Self::backButton, &Self::titleLabel, &Self::DebugPanelTemplates>()
        .Methods<&Self::Open, &Self::Close, &Self::Toggle, &Self::OnBackClicked, &Self::GoBackOrClose>();
}
DESCRIBED_TYPE(DebugMenuRoot, "Tarrowby.DebugMenuRoot")

static Ref<DebugMenuRoot> &LastOpened() {
    static constinit ProcessWide<Ref<DebugMenuRoot>> menu;
    return menu.Get();
}

DebugMenuRoot *DebugMenuRoot::Instance() { return LastOpened().Get(); }

void DebugMenuRoot::OnCreated() {
    // Only fills an empty place, so a second menu that is created doesn't displace the first; it
    // takes over when it is opened.
    if (!LastOpened())
        LastOpened() = this;
}

// Closing sends events and destroys pages, which is left out when the host is already ending.
void DebugMenuRoot::OnDisabled() {
    if (isOpen && !Host()->IsEnding())
        Close();
}

// --- Open and closed ---

template <typename Event>
static void Tell() {
    if (const auto events = Services::Event(); events)
        events->Dispatch<Event>();
}

void DebugMenuRoot::Open() {
    if (isOpen || !IsActiveAndEnabled())
        return;
    LastOpened() = this;
    // Closes the tools' canvas first: it may not be open together with this menu, and its closing event comes before
    // this menu's opening event.
    if (const ServiceRef<IDebugService> tools; tools && tools->Menu())
        tools->Menu()->Show(false);
    // Must come before the root page is used below, since the first call is what creates rootPage.
    GatherWidgets();
    isOpen = true;
    layout->SetActive(true);
    pageStack.push_back(
        rootPage->GenerateUi(*pages, Delegate(this, &DebugMenuRoot::OpenPage), Delegate(this, &DebugMenuRoot::Close)));
    ShowTop();
    Tell<Norvex::DebugMenuOpen>();
}

static bool ComesBefore(const Owned<AbstractDebugMenuWidget> &a, const Owned<AbstractDebugMenuWidget> &b) {
    return CompareIgnoringCase(a->Section, b->Section) < 0;
}

// Runs its body once per menu: an existing rootPage means that the tools were collected at an
// earlier opening. Later openings reuse the same widgets and generate only the controls again.
void DebugMenuRoot::GatherWidgets() {
    if (rootPage)
        return;
    for (const Type *type : Type::AllDerivedFrom(Type::Of<AbstractDebugMenuWidget>())) {
        const auto *mark = type->FindMark<DebugMenuWidgetAttribute>();
        // Classes without the mark, and those that can't be created, such as abstract bases, are
        // passed over.
        if (!mark || !type->CanCreate())
            continue;
        codeOnlyDebugPanelTemplates.emplace_back(type->New<AbstractDebugMenuWidget>())->Section = mark->Section;
    }
    // A stable sort keeps widgets with equal sections in the order they were found. The designers'
    // templates aren't sorted; they are added first, in their own order.
    std::ranges::stable_sort(codeOnlyDebugPanelTemplates, &ComesBefore);
    rootPage = std::make_unique<DebugMenuPage>("root");
    for (const Ref<AbstractDebugMenuWidget> &widget : DebugPanelTemplates)
        rootPage->AddWidget(*widget);
    for (const Owned<AbstractDebugMenuWidget> &widget : codeOnlyDebugPanelTemplates)
        rootPage->AddWidget(*widget);
}

void DebugMenuRoot::Close() {
    // Clears the flag before anything else, so a second call, even one made from within the steps
    // below, returns here.
    if (!std::exchange(isOpen, false))
        return;
    for (const Ref<AbstractDebugMenuWidget> &widget : DebugPanelTemplates)
        if (widget)
            widget->EndVisits();
    for (const Owned<AbstractDebugMenuWidget> &widget : codeOnlyDebugPanelTemplates)
        widget->EndVisits();
    ModalAlert::EndAllOver(*this);
    layout->SetActive(false);
    // Empties the member before the first page is destroyed, so the loop runs over a list that
    // nothing else can change.
    for (const PageDetails &page : std::exchange(pageStack, {}))
        DestroyImmediate(page.Root);
    Tell<Norvex::DebugMenuClose>();
}

// --- From page to page ---

void DebugMenuRoot::OpenPage(const PageDetails &details) {
    // Needs an open menu, as it hides the current top before pushing the new page.
    pageStack.back().Root->SetActive(false);
    pageStack.push_back(details);
    ShowTop();
}

void DebugMenuRoot::OnBackClicked() {
    // The root page is never popped here; only Close removes it.
    if (pageStack.size() < 2)
        return;
    DestroyImmediate(pageStack.back().Root);
    pageStack.pop_back();
    ShowTop();
}

void DebugMenuRoot::GoBackOrClose() { pageStack.size() > 1 ? OnBackClicked() : Close(); }

void DebugMenuRoot::ShowTop() {
    backButton->Host()->SetActive(pageStack.size() > 1);
    titleLabel->SetText(pageStack.back().DisplayName);
    pageStack.back().Root->SetActive(true);
    if (auto *scroll = pages->GetComponentInParent<ScrollView>(true)) {
        scroll->StopMovement();
        scroll->SetNormalizedPosition(RectTransform::Axis::Vertical, 1);
    }
    // Moves the focus to the first control of the page, for a player who uses the keyboard. A text field doesn't get
    // it, since the escape key would not lead back from there.
    auto *keyboard = pages->GetComponentInParent<KeyboardFocus>();
    SceneObject *first = keyboard ? keyboard->FirstIn(*pageStack.back().Root) : nullptr;
    if (first && !first->GetComponent<TextField>() && Input::Touches().empty())
        keyboard->MoveTo(*first);
}

// --- Splitting camel case ---

static std::string SplitCamelCase(std::string_view text, bool isTitle) {
    const auto isSmall = [](char c) { return c >= 'a' && c <= 'z'; };
    const auto isCapital = [](char c) { return c >= 'A' && c <= 'Z'; };
    std::string words;
    for (size_t i = 0; i < text.size(); ++i) {
        words += text[i];
        // Splits only where a small letter meets a capital, so "HUDPanel" stays whole and
        // "MyABTest" becomes "My ABTest", or "My aBTest" in sentence case. The capital is consumed
        // together with the space, which is why the index moves on twice.
        if (!isSmall(text[i]) || i + 1 == text.size() || !isCapital(text[i + 1]))
            continue;
        const char next = text[++i];
        words += {' ', isTitle ? next : char(next - 'A' + 'a')};
    }
    return words;
}

std::string DebugMenuRoot::ToTitleCase(std::string_view text) { return SplitCamelCase(text, true); }
std::string DebugMenuRoot::ToSentenceCase(std::string_view text) { return SplitCamelCase(text, false); }

}
