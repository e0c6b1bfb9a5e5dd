#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <mutex>

#include "io/YFile.h"
#include "io/YPath.h"
#include "io/YURL.h"

namespace {

YStringList* recordedAddresses = nullptr;

// A program that has ended stays in the system's list until somebody asks for its result.
void AskForResultLater(pid_t process) {
    static std::mutex lock;
    static std::vector<pid_t> processes;
    const std::lock_guard guard(lock);
    std::erase_if(processes, [](pid_t earlier) { return waitpid(earlier, nullptr, WNOHANG) != 0; });
    processes.push_back(process);
}

// The host's open files, among them its sound card, and its blocked signals are none of the new program's business.
int StartProgram(const char* program, const char* argument) {
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    sigset_t none;
    sigemptyset(&none);
    posix_spawnattr_setsigmask(&attributes, &none);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGMASK);

    char* const arguments[] = {const_cast<char*>(program), const_cast<char*>(argument), nullptr};
    pid_t process = 0;
    const int error = posix_spawnp(&process, program, &files, &attributes, arguments, environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    if (error == 0)
        AskForResultLater(process);
    return error;
}

bool MayOpen(const YString& address) {
    for (const std::u16string_view scheme : {u"http://", u"https://", u"mailto:"}) {
        if (YSameName(address.View().substr(0, scheme.size()), scheme))
            return true;
    }
    return address.View().starts_with(u'/') && YFile::Exists(address);
}

void Open(const YString& address) {
    if (!MayOpen(address))
        YRaise(YErrorCode::Argument, u"Neither a page nor a file: \"{0}\".", address);
    if (recordedAddresses) {
        recordedAddresses->Add(address);
        return;
    }
    const int error = StartProgram("xdg-open", YPathToBytes(address).c_str());
    if (error != 0)
        YRaise(u"Could not execute file \"{0}\". {1}", address, YGetLastErrorText(error));
}

}  // namespace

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
