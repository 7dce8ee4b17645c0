#pragma once

#include "Game/EventKit/Utilities/WidgetUtils.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

// Lets testers choose one of some objects, and shows those of its members that are marked for testers.
class DebuggableObjectSelectorWidget : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<DebuggableObjectSelectorWidget> type);

protected:
    // What the objects are called in the texts.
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
