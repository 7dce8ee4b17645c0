#pragma once

#include "Game/UI/DebugTools/DebugForm.h"
#include "Game/UI/DebugTools/DebugMenuGroupTypes.h"

#include "Foundation/Asset.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// On the class of a tool: the page of the developers' menu that has it. The names of pages within pages are joined by
// "/"; without any it is the first page.
struct DebugMenuWidgetAttribute {
    std::string_view Section;
};

// A tool for testers. Most need no more than a table of their rows, from which the menu or the canvas builds them:
//
//     MENU_TOOL(SoundSettingsWidget, "Default") {
//         page.Switch("Music", &IsMusicOn, &SwitchMusic);
//     }
//     CANVAS_TOOL(SetTickets) { page.Number("Tickets", &TicketsOwned, &ChangeTickets, {.from = 0}); }
//
// One that remembers something between visits derives from this by hand, as one does that designers set up.
class AbstractDebugMenuWidget : public DataAsset {
public:
    ~AbstractDebugMenuWidget() override;

    // Its rows, whenever its page is built. The root has the name of the class.
    virtual void BindOrGenerateUI(DebugForm &page) = 0;

    // Builds it as the last child of the parent.
    SceneObject &GetRootVisualElement(Transform &parent, Action closeAction);
    // Builds it anew in its place.
    void Rebuild();
    void CloseDebugMenu() const { closeDebugMenuAction(); }
    // For the menu, when it closes.
    void EndVisits();
    SceneObject *Root() const { return rootElement.Get(); }

    // The page that it is on.
    std::string Section;
    // A template with objects that rows bind by their names, and to which all others are added. It may be none.
    Ref<SceneObject> LayoutAsset;

    static void Describe(TypeDescription<AbstractDebugMenuWidget> type);

protected:
    // The menu has closed. Only tools that were built since it opened hear this.
    virtual void OnDebugMenuClosed() {}
    // On the canvas a number shows what has come of it, and all is read again whenever the tool is shown.
    virtual bool IsOnCanvas() const { return false; }

private:
    SceneObject &InstantiateRootElement(Transform &parent);

    Ref<SceneObject> rootElement;
    bool wasVisited = false;
    Action closeDebugMenuAction;
};

// A tool of the canvas. lists/canvasTools.json in its feature's content has its group and the fields that it has.
class AbstractCanvasTool : public AbstractDebugMenuWidget {
public:
    DebugMenuGroupTypes::Id groupId = DebugMenuGroupTypes::DEFAULT;

    static void Describe(TypeDescription<AbstractCanvasTool> type);

protected:
    bool IsOnCanvas() const override { return true; }
};

}

#define DEBUG_TOOL_OF(Class, BaseClass, ...)                                                                           \
    class Class final : public ::Tarrowby::BaseClass {                                                                 \
    public:                                                                                                            \
        void BindOrGenerateUI(::Tarrowby::DebugForm &page) override;                                                   \
        static void Describe(TypeDescription<Class> type) { type.Base<BaseClass>() __VA_ARGS__; }                      \
    };                                                                                                                 \
    DESCRIBED_TYPE(Class, "Tarrowby." #Class)                                                                          \
    void Class::BindOrGenerateUI([[maybe_unused]] ::Tarrowby::DebugForm &page)

// In a .cpp file, and in the namespace Tarrowby.
#define MENU_TOOL(Class, section)                                                                                      \
    DEBUG_TOOL_OF(Class, AbstractDebugMenuWidget, .Mark(::Tarrowby::DebugMenuWidgetAttribute{section}))
#define CANVAS_TOOL(Class) DEBUG_TOOL_OF(Class, AbstractCanvasTool)
