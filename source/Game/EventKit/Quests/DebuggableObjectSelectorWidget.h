#pragma once

#include "Game/EventKit/Utilities/WidgetUtils.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

// Lets testers choose one of several objects, and shows the chosen object's members that are marked for testers.
class DebuggableObjectSelectorWidget : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<DebuggableObjectSelectorWidget> type);

protected:
    // What this tool calls such an object in its labels, such as "QuestModel".
    virtual std::string ObjectName() const = 0;
    // The objects, by the names from which the tester chooses.
    using Objects = std::vector<std::pair<std::string, WidgetUtils::Source>>;
    virtual Objects GetObjects() const = 0;

private:
    void SetupFromObject(const DebugForm &controls) const;

    Objects availableObjects;
    WidgetUtils::Source currentObject;
};

}
