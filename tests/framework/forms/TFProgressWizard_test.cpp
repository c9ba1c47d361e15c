#include "framework/forms/TFProgressWizard.h"

#include "framework/forms/TDefaultDBScreenApplication.h"
#include "platform/data/EError.h"
#include "support/TTestUser.h"

/// Qt's door for the window system. Its own test helpers deliver a click at once, past the queue in which a real one
/// waits while the program is busy.
class QWindowSystemInterface
{
public:
    struct AsynchronousDelivery;
    template <class Delivery>
    static bool handleMouseEvent(QWindow *window, const QPointF &local, const QPointF &global, Qt::MouseButtons state,
                                 Qt::MouseButton button, QEvent::Type type, Qt::KeyboardModifiers modifiers,
                                 Qt::MouseEventSource source);
};

static void QueueClick(QWidget &window, const QString &caption)
{
    for (const QPushButton *const button : window.findChildren<QPushButton *>()) {
        const QPoint place = button->mapTo(&window, button->rect().center());
        if (button->text() == caption)
            for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease})
                QWindowSystemInterface::handleMouseEvent<QWindowSystemInterface::AsynchronousDelivery>(
                    window.windowHandle(), place, window.mapToGlobal(place),
                    type == QEvent::MouseButtonPress ? Qt::LeftButton : Qt::NoButton, Qt::LeftButton, type, {},
                    Qt::MouseEventNotSynthesized);
    }
}

TEST(TFProgressWizard, AClickStopsTheWorkAndReachesNoOtherWindow)
{
    const TDefaultDBScreenApplication screen;
    QWidget list;
    bool begun = false;
    QObject::connect(new QPushButton("Nowa", &list), &QPushButton::clicked, [&] { begun = true; });
    TTestUser::TurnTo(list);
    TFProgressWizard work;
    work.Start("Przeliczanie stanów", "Magazyn główny", 2, true);
    EXPECT_FALSE(TTestUser::Sees(work, "Pręt"));
    work.SetSubMax(100);
    work.SetSubText("Pręt");
    EXPECT_TRUE(TTestUser::Sees(work, "Pręt"));
    int done = 0;
    for (; done < 100 && !work.Cancelled(); ++done) {
        work.SubStepBy(1);
        if (done == 39) {
            TTestUser::TakePicture(work);
            QueueClick(list, "Nowa");
            QueueClick(work, "&Przerwij");
        }
    }
    EXPECT_EQ(done, 40);
    EXPECT_FALSE(begun);
    work.Close();
}

TEST(TFProgressWizard, TellsWhatWasDoneAndWhatWentWrong)
{
    const TDefaultDBScreenApplication screen;
    TTestUser user;
    TFProgressWizard work;
    work.Start("Wysyłanie faktur", "Otwieram połączenie", 3, true);
    EXPECT_TRUE(work.isVisible());
    TTestUser::TakePicture(work);
    work.AddLine("FV/1/2026\nwysłana");
    work.StepBy(1);
    try {
        throw EError("Brak adresu e-mail");
    } catch (...) {
        work.AddExceptionError("FV/2/2026");
    }
    work.StepBy(1);
    TTestUser::Press(work, "Przerwij");
    EXPECT_TRUE(work.Cancelled());
    EXPECT_TRUE(work.isVisible()) << "the work ends it, not the button";

    user.Expect([&](QDialog &dialog) {
        EXPECT_EQ("Proces przerwano!", dialog.windowTitle());
        EXPECT_EQ(5, work.Log().size());
        TTestUser::Press(dialog, "OK");
    });
    work.FinishWarning("Wysłano 1 z 3 faktur.");
    EXPECT_EQ(QStringList("FV/2/2026 Błąd: \"Brak adresu e-mail\""), work.Errors());

    work.Start("Wysyłanie faktur");
    EXPECT_FALSE(work.Cancelled());
    user.Expect([](QDialog &dialog) {
        EXPECT_EQ("Zakończono pomyślnie!", dialog.windowTitle());
        TTestUser::Press(dialog, "OK");
    });
    work.Finish();
}
