/*
 * Gives the components of an event's model a way back to that model, and describes its display
 * name as a field.
 */
#include "Engine/LiveEvents/AbstractEventModel.h"

#include "Foundation/Describe.h"

namespace Norvex {

AbstractEventModel::~AbstractEventModel() = default;

void AbstractEventModel::InitializeComponents() {
    // A component without the interface fails the cast and is skipped.
    for (const Owned<DataAsset> &component : Components())
        if (auto *holder = dynamic_cast<IEventModelHolder *>(component.get()))
            holder->SetEventModel(this);
}

void AbstractEventModel::Describe(TypeDescription<AbstractEventModel> type) {
    type.Base<AssetComponentHolder>().Fields<&AbstractEventModel::displayName>();
}

}
