#include "Engine/Assets/TextAsset.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Norvex {

std::string TextAsset::Text() const { return Join("\n", lines); }

void TextAsset::Describe(TypeDescription<TextAsset> type) { type.Base<DataAsset>().Fields<&TextAsset::lines>(); }
DESCRIBED_TYPE(TextAsset, "Norvex.TextAsset")

}
