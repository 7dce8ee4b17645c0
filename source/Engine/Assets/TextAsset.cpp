/*
 * Gives a text as lines, from the asset's own field or, while that is empty, from the content file
 * that its identifier names.
 */
#include "Engine/Assets/TextAsset.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Norvex {

static const PlainAssets plainFiles("", "Norvex.TextAsset");

std::string TextAsset::Text() const { return Join("\n", Lines()); }

std::vector<std::string> TextAsset::Lines() const {
    // Nothing keeps the file's lines, so each call loads them again.
    const auto file = lines.empty() ? ContentLoader::Current().LoadText(Identifier()) : std::nullopt;
    return file ? Split(*file, '\n') : lines;
}

void TextAsset::Describe(TypeDescription<TextAsset> type) { type.Base<DataAsset>().Fields<&TextAsset::lines>(); }
DESCRIBED_TYPE(TextAsset, "Norvex.TextAsset")

}
