/*
 * Runs Xvfb, and openbox if wanted, as child processes and points DISPLAY at the new display. The
 * constructor returns when the display takes clients and the window manager runs, so tests need no
 * waiting of their own. The destructor ends the programs in reverse order, the display last.
 */
#include "support/XServer.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <stdexcept>

#include "support/WaitUntil.h"

namespace test {

XServer::XServer(bool withWindowManager, int bitsOfColor) {
    int numbers[2];
    if (pipe(numbers) != 0)
        throw std::runtime_error("no pipe");
    Start({"Xvfb", "-displayfd", std::to_string(numbers[1]), "-noreset", "-nolisten", "tcp", "-screen", "0",
           "1920x1080x" + std::to_string(bitsOfColor)},
          numbers[1]);
    // While this end stays open here, the loop below would never see the end of the pipe if Xvfb
    // quits without a word.
    close(numbers[1]);
    std::string display = ":";
    // Xvfb picks a free number and writes it when it is ready: "99" and a line break become ":99".
    for (char digit; read(numbers[0], &digit, 1) == 1 && digit != '\n';)
        display += digit;
    close(numbers[0]);
    if (display == ":")
        throw std::runtime_error("Xvfb does not start. Is the package xvfb installed?");
    // Comes before the window manager, which inherits the variable.
    setenv("DISPLAY", display.c_str(), 1);
    if (withWindowManager)
        StartWindowManager();
}

// It forgets windows that appear while it starts, so this waits until it runs the command that it was given.
void XServer::StartWindowManager() {
    const std::filesystem::path sign =
        std::filesystem::temp_directory_path() / ("quellform-openbox-" + std::to_string(getpid()));
    Start(
        {"openbox", "--sm-disable", "--config-file", "/etc/xdg/openbox/rc.xml", "--startup", "touch " + sign.string()});
    if (!WaitUntil([&] { return std::filesystem::exists(sign); }))
        throw std::runtime_error("openbox does not start. Is the package openbox installed?");
    std::filesystem::remove(sign);
}

XServer::~XServer() {
    for (auto program = programs_.rbegin(); program != programs_.rend(); ++program) {
        kill(*program, SIGTERM);
        // Waiting also collects the ended child, so no zombie is left.
        waitpid(*program, nullptr, 0);
    }
}

void XServer::Start(const std::vector<std::string>& command, int inherited) {
    std::vector<char*> arguments;
    for (const std::string& argument : command)
        arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);
    const pid_t program = fork();
    if (program == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);  // also when the test crashes
        const int nowhere = open("/dev/null", O_RDWR);
        for (int stream : {0, 1, 2})
            dup2(nowhere, stream);
        // The pipe's writing end keeps its number, since the command line names it; the reading
        // end is closed here.
        for (int file = 3; file < 1024; file++)
            if (file != inherited)
                close(file);
        execvp(arguments[0], arguments.data());
        // Reached when the program can't be run. Unlike exit, it runs none of the handlers that
        // the child copied from the test program.
        _exit(127);
    }
    programs_.push_back(program);
}

}  // namespace test
