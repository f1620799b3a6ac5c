/*
 * Checks what passes work between callers and threads: events, the main queue, jobs and parallel
 * loops. The tests themselves run on the main thread, so work that others post to it waits until
 * ZR_RunMainUntil serves it. Counters that several threads touch are atomic; the others belong to
 * one thread.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <stdexcept>
#include <thread>

#include "core/Expects.h"
#include "core/events/Event.h"
#include "core/threads/Job.h"
#include "core/threads/MainQueue.h"
#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"

TEST(Event, HandlersMayAddClearAndDestroy) {
  auto event = std::make_unique<TZR_Event<int>>();
  std::vector<int> seen;
  event->Add([&](int value) {
    seen.push_back(value);
    // A handler added during Fire is first called by the next one: Fire(1) gives 1 and 2, Fire(3)
    // gives 3, 4 and 30.
    event->Add([&](int late) { seen.push_back(late * 10); });
  });
  event->Add([&](int value) { seen.push_back(value + 1); });
  event->Fire(1);
  EXPECT_EQ(seen, (std::vector{1, 2}));
  event->Fire(3);
  EXPECT_EQ(seen, (std::vector{1, 2, 3, 4, 30}));
  event->Clear();
  // Destroys the event in the middle of its own Fire; the handler behind it must then be left out,
  // so 30 stays the last value.
  event->Add([&](int) { event.reset(); });
  event->Add([&](int value) { seen.push_back(value); });  // may belong to what went with the event
  event->Fire(7);
  EXPECT_EQ(seen.back(), 30);
}

TEST(Event, SeveralHandlersThatAnswerEachOtherComeToAnEnd) {
  TZR_Event<int> event;
  int calls = 0;
  event.Add([&](int value) {
    ++calls;
    if (value > 0) event.Fire(value - 1);
  });
  event.Fire(3);
  EXPECT_EQ(calls, 4);  // alone, it may
  event.Add([&](int) { ++calls; });
  event.Fire(3);
  // With two handlers a nested Fire is not carried out, so the second round adds one call for
  // each: 4 + 2.
  EXPECT_EQ(calls, 6);
}

TEST(MainQueue, ServesWorkersInOrderAndDelaysLast) {
  std::vector<int> order;
  bool served = false;
  // Posted first but due last, so the order cannot come from posting alone.
  ZR_AfterOnMain(std::chrono::milliseconds(500), [&] { order.push_back(3); });
  std::jthread worker([&] {
    ZR_PostToMain([&] { order.push_back(1); });
    ZR_CallOnMain([&] { order.push_back(2); });
    EXPECT_THROW(ZR_CallOnMain([] { throw std::runtime_error("no"); }), std::runtime_error);
    ZR_PostToMain([&] { served = true; });
  });
  // Has to come before the worker is joined at the end of the scope: ZR_CallOnMain waits for this
  // thread, and both would wait forever.
  ZR_RunMainUntil([&] { return served && order.size() == 3; });
  EXPECT_EQ(order, (std::vector{1, 2, 3}));
}

// Threads that nobody waits for may post while the program ends.
TEST(MainQueue, MayGoWhileOthersPost) {
  static std::atomic<int> posting = 0;
  struct Passing : MainQueue {
    void Post(std::chrono::milliseconds, std::function<void()>) override {
      ++posting;
      // Gives the other thread time inside Post, so that the queue is often taken away just then.
      std::this_thread::yield();
      --posting;
    }
    void RunUntil(std::function<bool()>) override {}
  };
  const std::jthread other([](const std::stop_token& stop) {
    while (!stop.stop_requested()) ZR_PostToMain([] {});
  });
  for (int i = 0; i < 1000; ++i) {
    Passing queue;
    ZR_SetMainQueue(&queue);
    std::this_thread::yield();
    ZR_SetMainQueue(nullptr);
    // Once ZR_SetMainQueue has returned, no Post may still be running in the old queue, because it
    // is destroyed at the end of this round.
    ASSERT_EQ(posting, 0);
  }
}

TEST(Job, TellsHowItEnded) {
  const std::thread::id here = std::this_thread::get_id();
  EXPECT_EQ(ZR_RunJob("", [&](CZR_VyrnProgress&) { return std::this_thread::get_id() != here; }), JobEnd::Done);
  EXPECT_EQ(ZR_RunJob("", [](CZR_VyrnProgress&) { return false; }), JobEnd::Failed);
  // An exception inside a job does not reach the caller; it counts as a failure.
  EXPECT_EQ(ZR_RunJob("", [](CZR_VyrnProgress&) -> bool { throw std::bad_alloc(); }), JobEnd::Failed);
}

TEST(Parallel, EachPartRunsOnceAndAnExceptionComesBack) {
  for (const std::size_t count : {0, 1, 7, 1000}) {
    std::vector<std::atomic<int>> runs(count);
    ZR_RunInParallel(count, [&](std::size_t part) { ++runs[part]; });
    EXPECT_TRUE(std::ranges::all_of(runs, [](int times) { return times == 1; })) << count;
  }
  const auto fail = [](std::size_t part) {
    if (part == 50) throw std::runtime_error("full");
  };
  EXPECT_THROW(ZR_RunInParallel(100, fail), std::runtime_error);
}

TEST(Parallel, IsStoppedFromOutsideAlsoInItsParts) {
  std::atomic<int> runs = 0;
  const auto run = [&runs] {
    ZR_RunInParallel(50, [&](std::size_t) { ZR_RunInParallel(50, [&](std::size_t) { ++runs; }); });
  };
  {
    const StopScope scope([&runs] { return runs > 100; });
    EXPECT_THROW(run(), WorkStopped);
    // The limit leaves room for parts that were already running on other threads when the count
    // passed 100; unstopped it would be 50 * 50 = 2500.
    EXPECT_LT(runs, 2000);
  }
  runs = 0;
  run();
  EXPECT_EQ(runs, 2500);
}

TEST(Expectation, EndsATestAndIsOnlyLoggedByTheProgram) {
  // The temporary thread is joined at the end of the statement, so the call is over when the
  // lambda returns.
  const auto callFromWorker = [] { std::jthread([] { ZR_CallAfterJobs([] {}); }); };
  EXPECT_DEATH(callFromWorker(), "");
  // Runs in a child process, so the switch to logging does not carry over to other tests.
  EXPECT_EXIT((ZR_GoOnWhenUnexpected(), callFromWorker(), std::_Exit(0)), testing::ExitedWithCode(0), "");
}
