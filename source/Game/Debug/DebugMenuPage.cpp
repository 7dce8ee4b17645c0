/*
 * Keeps the pages of the developers' menu as a tree and builds the objects of one page at a time.
 * AddWidget sorts tools into the tree by their paths; GenerateUi then makes a page's buttons and
 * tools, and each button builds its own page when pressed.
 */
#include "Game/Debug/DebugMenuPage.h"

#include "Game/Debug/DebugMenuRoot.h"
#include "Game/UI/DebugTools/DebugColumns.h"

#include "Foundation/Text.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

void DebugMenuPage::AddWidget(AbstractDebugMenuWidget &widget) {
    DebugMenuPage *page = this;
    // A tool with a blank path stays on this page. "Player/Daily" leads to page "player", then to
    // "daily" below it.
    if (!Trim(widget.Section).empty())
        for (const std::string &segment : Split(widget.Section, "/"))
            page = &page->GetOrCreatePage(ToLower(segment), segment);
    page->Widgets.emplace_back(&widget);
}

DebugMenuPage &DebugMenuPage::GetOrCreatePage(std::string_view section, std::string_view displayName) {
    // A segment equal to the page's own name doesn't go deeper: "Player/player" ends on the page
    // "player".
    if (Section == section)
        return *this;
    const auto known =
        std::ranges::find(Pages, section, [](const auto &page) { return std::string_view(page->Section); });
    if (known != Pages.end())
        return **known;
    Pages.push_back(std::make_unique<DebugMenuPage>(std::string(section), DebugMenuRoot::ToTitleCase(displayName)));
    return *Pages.back();
}

PageDetails DebugMenuPage::GenerateUi(Transform &parent, const OpenAction &open, const Action &close) {
    SceneObject &root = *SceneObject::New<RectTransform>(Section, &parent);
    root.SetActive(false);
    root.AddComponent<DebugColumns>();
    if (!Pages.empty()) {
        const DebugForm buttons = DebugForm::On(root);
        // The actions are copied, as the click comes after this call has returned. The page is a
        // plain pointer, so the tree must outlive the buttons.
        for (const std::unique_ptr<DebugMenuPage> &page : Pages)
            buttons.Button(page->DisplayName, [page = page.get(), parent = Ref<Transform>(&parent), open, close] {
                open(page->GenerateUi(*parent, open, close));
            });
    }
    // Tools that no longer exist are skipped, and each is guarded so that a failing one doesn't
    // stop the rest.
    for (const Ref<AbstractDebugMenuWidget> &widget : Widgets)
        if (widget)
            Guarded([&] { widget->GetRootVisualElement(*root.GetTransform(), close); });
    return {Section, DisplayName, &root};
}

}
