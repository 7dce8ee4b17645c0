#pragma once

#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include <memory>
#include <string>
#include <vector>

namespace Tarrowby {

// A page that is open now.
struct PageDetails {
    // The page's internal name, in lower case. The page's object, Root, has the same name.
    std::string Section;
    std::string DisplayName;
    Ref<SceneObject> Root;
};

// A page of the developers' menu: buttons to further pages, and below them its tools. A tool stands on the page that
// its path leads to.
class DebugMenuPage {
public:
    using OpenAction = Delegate<void(const PageDetails &page)>;

    explicit DebugMenuPage(std::string section, std::string displayName = {})
        : Section(std::move(section)), DisplayName(std::move(displayName)) {}

    // Adds the tool to the page that its path leads to, and makes missing pages on the way.
    void AddWidget(AbstractDebugMenuWidget &widget);
    // Returns this page if the section is its own, otherwise the page for that section below it.
    DebugMenuPage &GetOrCreatePage(std::string_view section, std::string_view displayName);
    // Builds the page anew, as a hidden child of the parent. Its buttons build further pages in the same way, and pass
    // them to the action `open`.
    PageDetails GenerateUi(Transform &parent, const OpenAction &open, const Action &close);

    // In lower case.
    const std::string Section;
    // The page's title, in the spelling of the first tool that needed the page.
    const std::string DisplayName;
    std::vector<std::unique_ptr<DebugMenuPage>> Pages;
    std::vector<Ref<AbstractDebugMenuWidget>> Widgets;
};

}
