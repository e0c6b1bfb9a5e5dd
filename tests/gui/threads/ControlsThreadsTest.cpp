#include <thread>

#include "gui/TestTree.h"

// The GUI thread paints and lays out while others change controls and ask for repaints.
TEST(ControlsThreads, OthersChangeATreeWhileItIsPainted) {
    TestTree tree({100, 100});
    tree.root.GetWindowRecord().lock = std::make_shared<YERWLock>();
    YControl& group = tree.root.AddChild<YControl>(u"group");
    group.SetSize({80, 80});
    for (int i = 0; i < 8; i++)
        group.AddChild<YControl>(YString::FromInteger(i)).SetSize({10 * i + 10, 10});
    tree.Show();

    std::vector<std::thread> others;
    for (int thread = 0; thread < 2; thread++)
        others.emplace_back([&, thread] {
            for (int i = 0; i < 300; i++) {
                YControl& child = *group.GetChildren()[(i + thread) % 8];
                child.SetEnabled(i % 3 == 0);
                child.Invalidate();
                child.SetSize({i % 80 + 1, 10});
            }
        });
    for (int i = 0; i < 100; i++) {
        tree.root.PaintWindow(false);
        tree.root.RequestLayout();
    }
    for (std::thread& other : others)
        other.join();
    tree.root.PaintWindow(false);
    EXPECT_TRUE(tree.Repaint().empty());
}
