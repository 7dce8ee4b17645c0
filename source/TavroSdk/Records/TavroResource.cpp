/*
 * Gives all resources their display text, their cloning and the description of their common
 * fields.
 */
#include "TavroSdk/Records/TavroResource.h"

#include "Foundation/Describe.h"

namespace Kelvane::TavroSdk {

static std::string ShownOr(const OptionalText &text) { return text && !text->empty() ? *text : "???"; }

std::string TavroResource::ToString() const { return ShownOr(Name) + ":" + ShownOr(Id); }

std::shared_ptr<TavroResource> TavroResource::CloneNew(std::string_view newName, const OptionalText &id) const {
    // Copy is virtual, so the clone keeps its concrete type.
    const std::shared_ptr<TavroResource> clone = Copy();
    // Reads the original's fields: "Spring", "Sale" and "42" give "Spring; Cloned from Sale:42".
    clone->Description = Description.value_or("") + "; Cloned from " + Name.value_or("") + ":" + Id.value_or("");
    clone->Name = std::string(newName);
    clone->Id = id.value_or("");
    clone->UpdatedAt = 0;
    clone->CreatedAt = 0;
    return clone;
}

// Tag is left out, which keeps it from being sent.
void TavroResource::Describe(TypeDescription<TavroResource> type) {
    type.Abstract()
        .Field<&TavroResource::Id>("id")
        .Field<&TavroResource::GameId>("gameId")
        .Field<&TavroResource::Name>("name")
        .Field<&TavroResource::Description>("description")
        .Field<&TavroResource::UpdatedAt>("updatedAt")
        .Field<&TavroResource::UpdatedBy>("updatedBy")
        .Field<&TavroResource::CreatedAt>("createdAt");
}

}
