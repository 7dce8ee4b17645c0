#pragma once

#include "Game/Debug/DebugMenuPage.h"

#include "Hostside/Scene/SceneObject.h"

namespace Hostside {
class Button;
class Label;
}

namespace Tarrowby {

// The developers' menu: pages of tools over the whole window. It finds the tools by itself, and builds each page when
// it is visited.
class DebugMenuRoot final : public Component {
public:
    // The menu that was opened last, or else the first; null if the game has none.
    static DebugMenuRoot *Instance();

    bool IsOpen() const { return isOpen; }
    void Open();
    void Close();
    void Toggle() { isOpen ? Close() : Open(); }

    // Shows a page that has just been built, on top of the current one.
    void OpenPage(const PageDetails &details);
    void OnBackClicked();
    // Goes back; on the first page, closes the menu.
    void GoBackOrClose();

    SceneObject *ShownPage() const { return isOpen ? pageStack.back().Root.Get() : nullptr; }

    // Splits a name into words: "BadgeSliders" becomes "Badge Sliders", or "Badge sliders" in sentence case.
    static std::string ToTitleCase(std::string_view text);
    static std::string ToSentenceCase(std::string_view text);

    static void Describe(TypeDescription<DebugMenuRoot> type);

protected:
    void OnCreated() override;
    // Called when the debug tools are disabled, or the game ends.
    void OnDisabled() override;

private:
    void GatherWidgets();
    void ShowTop();

    // The object with everything that is seen, and the parent of the pages.
    Ref<SceneObject> layout;
    Ref<Transform> pages;
    Ref<Button> backButton;
    Ref<Label> titleLabel;
    // Tools that designers set up. All others are found by the DebugMenuWidgetAttribute of their classes.
    std::vector<Ref<AbstractDebugMenuWidget>> DebugPanelTemplates;

    std::vector<Owned<AbstractDebugMenuWidget>> codeOnlyDebugPanelTemplates;
    // Made at the first opening.
    std::unique_ptr<DebugMenuPage> rootPage;

    bool isOpen = false;
    // The page that is shown is the last one.
    std::vector<PageDetails> pageStack;
};

}
