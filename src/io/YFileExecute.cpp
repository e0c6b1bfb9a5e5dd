/*
 * Starts programs and opens pages, mails and files with the desktop's own program for them.
 * Execute first tries its file as a program; if that can't be started but is a web or mail address
 * or an existing absolute path, Open takes over and calls Execute again with xdg-open. While
 * RecordOpened has set a list, Open only notes addresses there and starts nothing. A program
 * nobody waits for is remembered, so that its result can be collected at a later start.
 */
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <mutex>

#include "io/YFile.h"
#include "io/YPath.h"
#include "io/YURL.h"

namespace {

// Null means that addresses are really opened. The list belongs to whoever set it and must stay
// alive until RecordOpened gets null or another list.
YStringList* recordedAddresses = nullptr;

// A program that has ended stays in the system's list until somebody asks for its result.
void AskForResultLater(pid_t process) {
    static std::mutex lock;
    static std::vector<pid_t> processes;
    const std::lock_guard guard(lock);
    // With WNOHANG, waitpid answers 0 while the program still runs, so it stays in the list. Its
    // number (ended, result now collected) or -1 (no child to ask for) removes it.
    std::erase_if(processes, [](pid_t earlier) { return waitpid(earlier, nullptr, WNOHANG) != 0; });
    processes.push_back(process);
}

// The host's open files, among them its sound card, its blocked signals, its working folder and the old libraries that
// it may bring along are none of the new program's business. Answers the system's error number.
int StartProgram(const YStringList& words, const YString& workingFolder, pid_t& process) {
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    if (!workingFolder.IsEmpty())
        posix_spawn_file_actions_addchdir_np(&files, YPathToBytes(workingFolder).c_str());
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    sigset_t none;
    sigemptyset(&none);
    // The empty mask takes effect only through the flag set below; without it the program would
    // inherit the blocked signals.
    posix_spawnattr_setsigmask(&attributes, &none);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGMASK);

    std::vector<std::string> texts;
    for (const YString& word : words)
        texts.push_back(YPathToBytes(word));
    // These pointers lead into texts, which must be complete by now: if it grew further, its
    // strings could move and the pointers would dangle.
    std::vector<char*> arguments;
    for (std::string& text : texts)
        arguments.push_back(text.data());
    arguments.push_back(nullptr);
    std::vector<char*> variables;
    for (char** variable = environ; variable && *variable; variable++)
        if (!std::string_view(*variable).starts_with("LD_LIBRARY_PATH="))
            variables.push_back(*variable);
    variables.push_back(nullptr);
    const int error = posix_spawnp(&process, arguments[0], &files, &attributes, arguments.data(), variables.data());
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    return error;
}

int WaitForResult(pid_t process) {
    int status = -1;
    while (waitpid(process, &status, 0) < 0 && errno == EINTR)
        continue;
    // A program ended by a signal has no exit code and counts as -1. So does a failed waitpid,
    // because status then still holds -1, which WIFEXITED rejects.
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

bool MayOpen(const YString& address) {
    for (const std::u16string_view scheme : {u"http://", u"https://", u"mailto:"}) {
        if (YSameName(address.View().substr(0, scheme.size()), scheme))
            return true;
    }
    return address.View().starts_with(u'/') && YFile::Exists(address);
}

int Open(const YString& address, bool waits = false) {
    if (!MayOpen(address))
        YRaise(YErrorCode::Argument, u"Neither a page nor a file: \"{0}\".", address);
    if (recordedAddresses) {
        recordedAddresses->Add(address);
        return 0;
    }
    return YFile::Execute(u"xdg-open", {address}, {}, waits);
}

}  // namespace

int YFile::Execute(const YString& file, const YStringList& arguments, const YString& workingFolder, bool waits) {
    YStringList words{file};
    for (const YString& argument : arguments)
        words.Add(argument);
    pid_t process = 0;
    const int error = StartProgram(words, workingFolder, process);
    if (error != 0) {
        // This also ends the recursion: "xdg-open" itself is neither an address nor an absolute
        // path, so if it is missing, the error is raised here.
        if (MayOpen(file))
            return Open(file, waits);
        YRaise(u"Could not execute file \"{0}\". {1}", file, YGetLastErrorText(error));
    }
    if (waits)
        return WaitForResult(process);
    AskForResultLater(process);
    return 0;
}

void YFile::ExecuteWWW(const YString& address) {
    if (address.IsEmpty())
        return;
    const bool isComplete = address.View().starts_with(u'/') || address.FindChar(u':') >= 0;
    YGuard("YFile::ExecuteWWW", [&] { Open(isComplete ? address : u"http://" + address); });
}

void YFile::ExecuteMail(const YString& address, const YString& subject) {
    YString mail = u"mailto:" + YURLEncode(address, u"@.-_+");
    if (!subject.IsEmpty())
        mail.Append(u"?subject=").Append(YURLEncode(subject));
    Open(mail);
}

void YFile::RecordOpened(YStringList* addresses) { recordedAddresses = addresses; }
