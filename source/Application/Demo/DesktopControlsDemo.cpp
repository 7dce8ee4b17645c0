#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/ContextMenu.h"
#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/NotificationsManager.h"
#include "Engine/UI/Desktop/PexlarVectorInput.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/SceneObject.h"

using namespace Norvex;

namespace Tarrowby {

// Gives the widgets of the desktop demo something to show and to do.
class DesktopControlsDemo final : public Component {
public:
    void AskQuestion() {
        Ask("ui/desktop/dialogs/Message", "Delete the level?", "\"Sugar rush\" is used by two events.");
    }
    void AskAgain() { Ask("ui/desktop/dialogs/Message", "Really?", "This dialog lies over the first one."); }
    void OpenMenu(RectTransform *button) { ContextMenu::OpenBelow(Entries(), *button); }
    void Notify() {
        notifications->ShowNotifyAutohide("The level has been saved", 4, NotifySequence::None, InfoType::Success);
    }
    void NotifyInTurn() {
        for (const char *name : {"first", "second", "third"})
            notifications->ShowNotifyAutohide("This is the " + std::string(name) + " one of three", 2,
                                              NotifySequence::Last, InfoType::None);
    }
    void NotifyError() {
        notifications->ShowNotifySticky(
            "Level 57 can't be written: the disk is full. Its changes are kept here until there is room.");
    }

    static void Describe(TypeDescription<DesktopControlsDemo> type);

private:
    void OnCreated() override {
        for (PexlarVectorInput *input : GetComponentsInChildren<PexlarVectorInput>(true))
            input->SetValue(Vector3(1.5f, 0.25f, -3));
        const auto pieces = std::make_shared<IconList>();
        for (const char *name : {"apricot-croissant", "blueberry-muffin", "lemon-macaron", "pistachio-eclair",
                                 "plum-cupcake", "strawberry-tart"})
            pieces->Add(std::make_shared<IconListItem>(
                name, ContentLoader::Current().Load<Sprite>("pictures/pieces/" + std::string(name)).Get()));
        if (icons) {
            icons->SetDataSource(pieces);
            icons->SetSelectedIndex(2);
        }
        if (area)
            area->Requested.Add({this, [this](const Vector2 &at) { ContextMenu::Open(Entries(), *area, at); }});
    }

    void Ask(std::string_view model, std::string title, std::string message) {
        DialogSettings settings;
        settings.title = std::move(title);
        settings.message = std::move(message);
        settings.focusButton = "Delete";
        settings.actions = {
            {"Delete", {}}, {"Once more", {this, [this] { return AskAgain(), false; }}}, {"Cancel", {}}};
        settings.canvas = Canvas::Of(*this)->Root();
        const Ref<DesktopDialog> dialog = ContentLoader::Current().Load<DesktopDialog>(model);
        DesktopDialog::Open(settings, dialog.Get());
    }

    std::vector<MenuItem> Entries() {
        MenuItem copy{"Duplicate", {this, [this] { Notify(); }}};
        copy.shortcut = "Ctrl+D";
        MenuItem remove{"Delete …", {this, [this] { AskQuestion(); }}};
        remove.shortcut = "Del";
        MenuItem paste{"Paste", {}};
        paste.isEnabled = false;
        MenuItem hidden{"Show hidden files", {this, [this] { Notify(); }}};
        hidden.isChecked = true;
        MenuItem add{"Add", {}};
        add.items = {{"Level", {this, [this] { Notify(); }}}, {"Folder", {this, [this] { Notify(); }}}};
        return {add, copy, paste, MenuItem::Separator(), hidden, MenuItem::Separator(), remove};
    }

    Ref<ComboBox> icons;
    Ref<ContextMenuArea> area;
    Ref<NotificationsManager> notifications;
};

void DesktopControlsDemo::Describe(TypeDescription<DesktopControlsDemo> type) {
    using Self = DesktopControlsDemo;
    type.Base<Component>()
        .Fields<&Self::icons, &Self::area, &Self::notifications>()
        .Method<&Self::AskQuestion>("AskQuestion")
        .Method<&Self::OpenMenu>("OpenMenu")
        .Method<&Self::Notify>("Notify")
        .Method<&Self::NotifyInTurn>("NotifyInTurn")
        .Method<&Self::NotifyError>("NotifyError");
}
DESCRIBED_TYPE(DesktopControlsDemo, "Tarrowby.DesktopControlsDemo")

}
