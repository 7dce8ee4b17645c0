/*
 * Builds a debug page on which a tester picks an object by name and gets its controls.
 * BindOrGenerateUI takes pairs of a name and a lookup function from the subclass's GetObjects, and
 * SetupFromObject calls the chosen function whenever the "Object" part is built. QuestsWidget
 * supplies the quests, found by id.
 */
#include "Game/EventKit/Quests/DebuggableObjectSelectorWidget.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"

namespace Tarrowby {

void DebuggableObjectSelectorWidget::Describe(TypeDescription<DebuggableObjectSelectorWidget> type) {
    type.Base<AbstractDebugMenuWidget>().Abstract();
}

void DebuggableObjectSelectorWidget::BindOrGenerateUI(DebugForm &page) {
    page.Button("Refresh available " + ObjectName() + "s", {.then = AfterEdit::Rebuild});
    availableObjects = GetObjects();
    // Has to happen before the names are collected, since a chosen number is used as an index into
    // this list.
    std::erase_if(availableObjects, [](const auto &object) { return object.first.empty(); });
    if (availableObjects.empty()) {
        page.Text("No " + ObjectName() + "s found.");
        return;
    }
    // The first object matches the number 0 with which the choice begins.
    currentObject = availableObjects.front().second;
    std::vector<std::string> names;
    for (const auto &[name, object] : availableObjects)
        names.push_back(name);
    // Shared by the two functions of the choice, which outlive this call. A rebuild makes a new
    // number, so the choice returns to the first object.
    const auto number = std::make_shared<int>(0);
    page.Choice(
        "Current " + ObjectName(), names, [number] { return *number; },
        [this, number](int chosen) {
            *number = chosen;
            currentObject = availableObjects.at(size_t(chosen)).second;
        },
        {.refreshes = {"Object"}});
    page.Button("Refresh current " + ObjectName(), {.refreshes = {"Object"}});
    page.Part([this](const DebugForm &part) { SetupFromObject(part); }, "Object");
}

void DebuggableObjectSelectorWidget::SetupFromObject(const DebugForm &controls) const {
    // The lookup can fail for an object that was listed, such as a quest removed since then. The
    // function itself is passed on, not its result, so the controls can look the object up again.
    if (currentObject())
        WidgetUtils::AddDebuggableControlsForObject(controls, currentObject);
    else
        controls.Text("This " + ObjectName() + " is null.");
}

// Lists all quests, whatever their state, and shows the debug controls of the chosen one.
class QuestsWidget final : public DebuggableObjectSelectorWidget {
public:
    static void Describe(TypeDescription<QuestsWidget> type) {
        type.Base<DebuggableObjectSelectorWidget>().Mark(DebugMenuWidgetAttribute{"Quest/All"});
    }

protected:
    std::string ObjectName() const override { return "QuestModel"; }
    Objects GetObjects() const override;
};
DESCRIBED_TYPE(QuestsWidget, "Tarrowby.QuestsWidget")

static Instance FindQuest(const std::string &id) {
    const auto *quests = FindFeature<Norvex::QuestModelManager>();
    // The qualified name selects IModelManager's own GetById, even if QuestModelManager has one of
    // the same name.
    Norvex::IComponentHolder *quest = quests ? quests->Norvex::IModelManager::GetById(id) : nullptr;
    return quest ? Instance::Of(*quest) : Instance();
}

DebuggableObjectSelectorWidget::Objects QuestsWidget::GetObjects() const {
    Objects objects;
    // Each function captures the id and not the model, so it never holds a pointer to a quest that
    // is gone.
    if (const auto *quests = FindFeature<Norvex::QuestModelManager>())
        for (const auto &[id, model] : quests->Models())
            objects.emplace_back(id, [id = id] { return FindQuest(id); });
    return objects;
}

}
