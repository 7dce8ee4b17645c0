#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Errors.h"

#include <filesystem>
#include <string>

namespace Foundation {

// What std::filesystem leaves to do.

class FileError : public Error {
    using Error::Error;
};

// The whole content. A file that cannot be read is a FileError.
std::string ReadFile(const std::filesystem::path &file);
// Makes the missing directories and puts the content in place at once: whoever reads the file, even after a crash,
// finds either the old content or the new one. Throws a FileError.
void WriteFile(const std::filesystem::path &file, ByteView content);
// Puts another file in its place at once and keeps the old one as the backup, in place of an older backup. Throws a
// FileError; then the file is as it was.
void ReplaceFile(const std::filesystem::path &replacement, const std::filesystem::path &file,
                 const std::filesystem::path &backup);

// The content as one GZip stream. Reading a broken one is a FormatError.
void CompressToFile(ByteView content, const std::filesystem::path &file);
Bytes DecompressFromFile(const std::filesystem::path &file);

// Copies the files into a directory that exists, and unless it is told not to, all that lies deeper. A file that is
// there already is a FileError; what was copied until then stays.
void CopyDirectory(const std::filesystem::path &source, const std::filesystem::path &destination, bool deep = true);

// Makes now the time at which the file was last written; a missing one is created empty. False when neither works.
bool TouchFile(const std::filesystem::path &file);

// Whether there is no file in it at any depth.
bool IsEmptyDirectory(const std::filesystem::path &directory);

// From the root, without "." and "..". Links are not followed.
std::filesystem::path ToCanonicalPath(const std::filesystem::path &path);
// Whether both name the same place, whatever the letter case and the steps on the way.
bool EqualsPath(const std::filesystem::path &left, const std::filesystem::path &right);

// Where this program keeps one kind of its user's files: UserFolder("XDG_CACHE_HOME", ".cache").
std::filesystem::path UserFolder(const char *variable, std::string_view usualPlace);

}

using namespace Foundation;
