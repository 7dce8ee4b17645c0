/*
 * Describes the base class of slot objects and its subclass without a model. The base is marked
 * abstract and lists its layout request as a method, while the subclass adds nothing.
 */
#include "Engine/UI/Binding/ModelBindableObject.h"

#include "Foundation/Describe.h"

namespace Norvex {

void AbstractModelBindableObject<>::Describe(TypeDescription<AbstractModelBindableObject> type) {
    type.Base<Component>().Abstract().Method<&AbstractModelBindableObject::RequestLayoutUpdate>("RequestLayoutUpdate");
}
void BasicModelBindableObject::Describe(TypeDescription<BasicModelBindableObject> type) {
    type.Base<AbstractModelBindableObject<>>();
}

DESCRIBED_TYPE(AbstractModelBindableObject<>, "Norvex.AbstractModelBindableObject")
DESCRIBED_TYPE(BasicModelBindableObject, "Norvex.BasicModelBindableObject")

}
