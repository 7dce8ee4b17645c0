#include "Engine/Utilities/Constants.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

Dictionary ConstantsUtil::GetNameValueDictionary(const Type &type) {
    const Dictionary values;
    for (const Type *current = &type; current; current = current->BaseType())
        for (const Constant &constant : current->Constants())
            values.Add(constant.name, constant.value);
    return values;
}

void StringConstantList::OnLoaded() {
    items.clear();
    if (className.empty())
        return;
    if (const Type *type = Type::Find(className))
        items = includeDerivedTypes ? ConstantsUtil::GetValuesOfFamily<std::string>(*type)
                                    : ConstantsUtil::GetValues<std::string>(*type, false);
    else
        Console::Error(Identifier() + ": there is no class " + className);
}

void StringConstantList::Describe(TypeDescription<StringConstantList> type) {
    type.Base<DataAsset>().Fields<&StringConstantList::className, &StringConstantList::includeDerivedTypes>();
}
DESCRIBED_TYPE(StringConstantList, "Norvex.StringConstantList")

}
