#pragma once

#include "Foundation/Types.h"

// Marks that steer how a described class is written as a map:
//
//     type.Mark(MessagePackAttribute{MemberOption::IGNORE})
//         .Field<&Offer::price>("price", MessagePackAttribute{MemberOption::NOTNULLABLE},
//                               MessagePackNameAttribute{"p"});
namespace gs::msgpack {

enum class MemberOption {
    // Neither written nor read.
    IGNORE,
    // A missing value is written as nil, and a nil leaves the member as it is.
    OPTIONAL,
    // A missing value cannot be written.
    NOTNULLABLE,
    // On a class: numbers, booleans and characters are NOTNULLABLE, all else OPTIONAL. On a member: reading a nil
    // empties the member.
    DEFAULT,
};

// The option of a member, or of all members of a class. A member that the class describes by State<>() is only written
// if it has this attribute.
struct MessagePackAttribute {
    MemberOption Option = MemberOption::DEFAULT;
};

// The key that stands for a member in place of its name.
struct MessagePackNameAttribute {
    std::string Name;
};

// The template class that writes and reads the member. It must be described.
struct MessagePackTemplateAttribute {
    const Type *TemplateType;
};

// The member holds a tree of data. With Raw, the tree keeps the order of its keys.
struct MessagePackJSONAttribute {
    bool Raw = false;
};

}
