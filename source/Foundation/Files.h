#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Errors.h"

#include <filesystem>
#include <string>

namespace Foundation {

// Thrown by the file functions below.

class FileError : public Error {
    using Error::Error;
};

// The whole content. A file that cannot be read is a FileError.
std::string ReadFile(const std::filesystem::path &file);
// Writes the whole file at once, and makes missing directories. Whoever reads the file, even after a crash, finds
// either the old content or the new one. Throws a FileError.
void WriteFile(const std::filesystem::path &file, ByteView content);
// Replaces the file in one step, and keeps the old file as the backup, in place of an older backup. If that fails, it
// throws a FileError, and the file is as it was.
void ReplaceFile(const std::filesystem::path &replacement, const std::filesystem::path &file,
                 const std::filesystem::path &backup);

// The content as one GZip stream. Reading a broken one is a FormatError.
void CompressToFile(ByteView content, const std::filesystem::path &file);
Bytes DecompressFromFile(const std::filesystem::path &file);

// Copies the files into a directory that exists; if `deep` is true, also all directories inside. A file that is there
// already is a FileError; what was copied until then stays.
void CopyDirectory(const std::filesystem::path &source, const std::filesystem::path &destination, bool deep = true);

// Marks the file as last written just now. A missing file is created empty. Returns false if neither works.
bool TouchFile(const std::filesystem::path &file);

// Whether the directory contains no file at any depth.
bool IsEmptyDirectory(const std::filesystem::path &directory);

// The absolute path without "." and "..". Links are not followed.
std::filesystem::path ToCanonicalPath(const std::filesystem::path &path);
// Whether both paths name the same place, ignoring letter case, "." and "..".
bool EqualsPath(const std::filesystem::path &left, const std::filesystem::path &right);

// The folder in which programs keep their user's files of one kind: UserFolder("XDG_CACHE_HOME", ".cache").
std::filesystem::path UserFolder(const char *variable, std::string_view usualPlace);

}

using namespace Foundation;
