/*
 * Makes the patches that change a club's document: each has an operation name, a path and perhaps
 * a value. The functions for a single action put the player's ID into a fixed path and pass their
 * list to CreateClubOperation(). Collected modifications go through PlacedBelow(), and changed
 * attributes become one "Replace" patch each. The constructors of OperationPatch check every patch
 * made from arguments, so a bad one throws before an operation is returned.
 */
#include "ClubsSdk/Operations/ClubOperation.h"

#include "Foundation/Describe.h"

namespace Kelvane::ClubsSdk {

OperationPatch::OperationPatch(OperationType newOp, std::string newPath) : Op(NameOf(newOp)), path(std::move(newPath)) {
    Validate();
}

// The other constructor runs first, so an empty path is reported before a null value.
OperationPatch::OperationPatch(OperationType newOp, std::string newPath, Value newValue)
    : OperationPatch(newOp, std::move(newPath)) {
    if (newValue.IsNull())
        throw EmptyPatchDataError();
    value = std::move(newValue);
}

void OperationPatch::Validate() const {
    if (Op.empty())
        throw EmptyPatchOperationError();
    if (path.empty())
        throw EmptyPatchPathError();
}

// Null passes here, so a caller that needs a value must check for it.
void IsValidObject(const Value &obj) {
    if (!obj.IsNull() && !obj.IsList() && !obj.IsDictionary())
        throw InvalidOperationError("A serializable Type is required");
}

// Adds the leading "/" if it is missing: "level" and "/level" both give "/level", and an empty
// path gives "/", the root. IsRoot() and the joining with a prefix in PlacedBelow() rely on this.
ModificationOperation::ModificationOperation(OperationType type, std::string_view path, Foundation::Value value)
    : Type(type), Path((path.starts_with('/') ? "" : "/") + std::string(path)), Value(std::move(value)) {}

static OperationPatch Adding(std::string path, const Value &data) {
    return {OperationType::Add, std::move(path), data};
}
static OperationPatch Removing(std::string path) { return {OperationType::Remove, std::move(path)}; }

// Turns the modifications into patches, with the prefix before each path. Only "/" is sent without it: the service
// takes that for all data of the club or member.
static ClubOperation PlacedBelow(const std::string &prefix, const Modifications &modifications) {
    ClubOperation operation;
    for (const ModificationOperation &change : modifications.ModificationOperations) {
        // With the prefix "/users/p1/data", the path "/level" becomes "/users/p1/data/level". No
        // separator is added, because the path brings its own.
        const std::string path = change.IsRoot() ? change.Path : prefix + change.Path;
        // A null value, as Remove() passes, must take the constructor without a value; the other
        // one would throw. A "Remove" of the root made by ReplaceRoot() has a value and keeps it.
        operation.Patches.push_back(change.Value.IsNull() ? OperationPatch(change.Type, path)
                                                          : OperationPatch(change.Type, path, change.Value));
    }
    return operation;
}

ClubOperation ClubOperation::CreateJoinClubOperation(Id playerId, const Value &data) {
    return CreateClubOperation({Adding("/users/" + playerId, data)});
}

ClubOperation ClubOperation::CreateRequestToJoinOperation(Id playerId, const Value &data) {
    return CreateClubOperation({Adding("/requests/" + playerId, data)});
}

ClubOperation ClubOperation::CreateAcceptInviteOperation(Id playerId, const Value &data) {
    // Both patches belong in one operation, so that the player can't become a member while the
    // invitation stays, or lose it without joining.
    return CreateClubOperation({Adding("/users/" + playerId, data), Removing("/invites/" + playerId)});
}

ClubOperation ClubOperation::CreateDeclineInviteOperation(Id playerId) {
    return CreateClubOperation({Removing("/invites/" + playerId)});
}

ClubOperation ClubOperation::CreateAcceptRequestOperation(Id playerId, const Value &data) {
    return CreateClubOperation({Adding("/invites/" + playerId, data), Removing("/requests/" + playerId)});
}

ClubOperation ClubOperation::CreateInviteOperation(Id playerId, const Value &data) {
    return CreateClubOperation({Adding("/invites/" + playerId, data)});
}

ClubOperation ClubOperation::CreateDeclineRequestOperation(Id playerId) {
    return CreateClubOperation({Removing("/requests/" + playerId)});
}

ClubOperation ClubOperation::CreateUpdateRankOperation(Id playerId, UserRank newRank) {
    return CreateClubOperation(
        {OperationPatch(OperationType::Replace, "/users/" + playerId + "/rank", NameOf(newRank))});
}

ClubOperation ClubOperation::CreateKickOperation(Id playerId) {
    return CreateClubOperation({Removing("/users/" + playerId)});
}

ClubOperation ClubOperation::CreateBanOperation(Id playerId, const Value &data) {
    // The removal carries the data too, unlike the one of a kick, so it can't be made by
    // Removing().
    return CreateClubOperation(
        {Adding("/banned/" + playerId, data), OperationPatch(OperationType::Remove, "/users/" + playerId, data)});
}

ClubOperation ClubOperation::CreateUnBanOperation(Id playerId) {
    return CreateClubOperation({Removing("/banned/" + playerId)});
}

ClubOperation ClubOperation::CreateUpdateUserDataOperation(Id playerId, const Modifications &modifications) {
    return PlacedBelow("/users/" + playerId + "/data", modifications);
}

ClubOperation ClubOperation::CreateUpdateClubDataOperation(const Modifications &modifications) {
    return PlacedBelow("/data", modifications);
}

// Ordinary attributes go to a path of their own, such as "/name". Metadata is split into one patch
// per entry, such as "/metadata/color", so entries that aren't named here get no patch. A null
// value throws an EmptyPatchDataError, for an attribute as for a metadata entry, and an empty
// metadata dictionary adds no patch.
ClubOperation ClubOperation::CreateChangeClubAttributesOperation(const ClubProperties &clubProperties) {
    ClubOperation operation;
    for (const auto &[key, value] : clubProperties.Properties) {
        if (key != "metadata") {
            operation.Patches.emplace_back(OperationType::Replace, "/" + std::string(key), value);
            continue;
        }
        if (value.IsNull())
            throw EmptyPatchDataError();
        for (const auto &[name, entry] : value.AsDictionary())
            operation.Patches.emplace_back(OperationType::Replace, "/metadata/" + std::string(name), entry);
    }
    return operation;
}

// These are the field names in the serialized patch. Op is described as "operation", so renaming a
// member here need not change the format.
void OperationPatch::Describe(TypeDescription<OperationPatch> type) {
    type.Field<&OperationPatch::Op>("operation")
        .Field<&OperationPatch::path>("path")
        .Field<&OperationPatch::value>("value");
}
DESCRIBED_ENUM(OperationType, "Kelvane.ClubsSdk.OperationType", {"Add", OperationType::Add},
               {"Replace", OperationType::Replace}, {"Remove", OperationType::Remove})

}
