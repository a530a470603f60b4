Console.WriteLine("Fablet");
