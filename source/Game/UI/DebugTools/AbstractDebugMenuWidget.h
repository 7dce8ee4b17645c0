#pragma once

#include "Game/UI/DebugTools/DebugForm.h"
#include "Game/UI/DebugTools/DebugMenuGroupTypes.h"

#include "Foundation/Asset.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Marks the class of a tool with the page of the developers' menu that shows it. The names of pages within pages are
// joined by "/"; an empty text is the first page.
struct DebugMenuWidgetAttribute {
    std::string_view Section;
};

// The base of testers' tools. Most tools only list their rows, for the menu or the canvas:
//
//     MENU_TOOL(SoundSettingsWidget, "Default") {
//         page.Switch("Music", &IsMusicOn, &SwitchMusic);
//     }
//     CANVAS_TOOL(SetTickets) { page.Number("Tickets", &TicketsOwned, &ChangeTickets, {.from = 0}); }
//
// A tool that remembers something between visits, or that designers set up, derives from this class by hand.
class AbstractDebugMenuWidget : public DataAsset {
public:
    ~AbstractDebugMenuWidget() override;

    // Adds the tool's rows. Called whenever the tool's page is built.
    virtual void BindOrGenerateUI(DebugForm &page) = 0;

    // Builds the tool as the last child of the parent. Returns its root object, which has the name of the tool's class.
    SceneObject &GetRootVisualElement(Transform &parent, Action closeAction);
    // Rebuilds the tool in its place.
    void Rebuild();
    void CloseDebugMenu() const { closeDebugMenuAction(); }
    // Tells the tool that the menu has closed.
    void EndVisits();
    SceneObject *Root() const { return rootElement.Get(); }

    // The page that the tool is on.
    std::string Section;
    // A template with objects for the tool's rows, or null. A row uses the object that has its name; if there is none,
    // the row gets a new one.
    Ref<SceneObject> LayoutAsset;

    static void Describe(TypeDescription<AbstractDebugMenuWidget> type);

protected:
    // Called when the menu has closed, but only on tools that were built since it opened.
    virtual void OnDebugMenuClosed() {}
    // Whether the tool is on the debug canvas. There, a row is read again after each edit, and all rows whenever the
    // tool is shown.
    virtual bool IsOnCanvas() const { return false; }

private:
    SceneObject &InstantiateRootElement(Transform &parent);

    Ref<SceneObject> rootElement;
    bool wasVisited = false;
    Action closeDebugMenuAction;
};

// A tool of the debug canvas. Its group and its fields are set in lists/canvasTools.json of its feature's content.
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

// Defines a tool. For .cpp files, within the namespace Tarrowby.
#define MENU_TOOL(Class, section)                                                                                      \
    DEBUG_TOOL_OF(Class, AbstractDebugMenuWidget, .Mark(::Tarrowby::DebugMenuWidgetAttribute{section}))
#define CANVAS_TOOL(Class) DEBUG_TOOL_OF(Class, AbstractCanvasTool)
