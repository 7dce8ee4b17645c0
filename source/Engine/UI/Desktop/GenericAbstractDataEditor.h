#pragma once

#include "Engine/UI/Desktop/GenericDataField.h"
#include "Hostside/Scene/Component.h"

namespace Norvex {

// Shows the value of a field, and writes the user's changes into it.
class GenericAbstractDataEditor : public Component {
public:
    // Binds the editor to the field. The callback is called after each change.
    virtual void Initialize(const std::shared_ptr<AbstractGenericDataField> &dataField, Action dataChangedEvent);
    void InvokeDataChangeEvent() { dataChangedEvent(); }

    static void Describe(TypeDescription<GenericAbstractDataEditor> type);

protected:
    std::shared_ptr<AbstractGenericDataField> dataField;
    Action dataChangedEvent;
};

}
