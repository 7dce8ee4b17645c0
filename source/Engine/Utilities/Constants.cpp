/*
 * Collects the constants of described types, either as a dictionary by name or as the list of
 * texts that an asset offers after loading.
 */
#include "Engine/Utilities/Constants.h"

#include "Foundation/Describe.h"

namespace Norvex {

Dictionary ConstantsUtil::GetNameValueDictionary(const Type &type) {
    const Dictionary values;
    // Goes from the class up to its bases, so its own constants are added first.
    for (const Type *current = &type; current; current = current->BaseType())
        for (const Constant &constant : current->Constants())
            values.Add(constant.name, constant.value);
    return values;
}

void StringConstantList::OnLoaded() {
    // Emptied first, so that loading again without a className leaves no old items.
    items.clear();
    if (className)
        items = includeDerivedTypes ? ConstantsUtil::GetValuesOfFamily<std::string>(*className)
                                    : ConstantsUtil::GetValues<std::string>(*className, false);
}

void StringConstantList::Describe(TypeDescription<StringConstantList> type) {
    type.Base<DataAsset>().Fields<&StringConstantList::className, &StringConstantList::includeDerivedTypes>();
}
DESCRIBED_TYPE(StringConstantList, "Norvex.StringConstantList")

}
